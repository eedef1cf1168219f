/** How a user may use a model of the library. */
export enum BookmarkAccess {
  Private = "Private",
  TeamView = "Team - View Only",
  TeamEdit = "Team - View & Edit",
}
