/** The engine's only door: what the application may use of it. */
export {};
