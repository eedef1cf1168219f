/** For requests whose body is JSON. */
export const JSON_HEADERS = { "Content-Type": "application/json; charset=utf-8" };
