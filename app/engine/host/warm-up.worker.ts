// Listens for messages and ignores them, without sending a reply.
addEventListener("message", () => undefined);
