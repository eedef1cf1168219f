/**
 * Declares just the constructor, whose `never` fits whatever type callers assign.
 */
declare module "spectorjs" {
  export const Spector: new () => never;
}
