console.log("The platform isn't there yet.");
