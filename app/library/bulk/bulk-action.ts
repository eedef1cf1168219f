/** What can be done with several checked models at once. */
export enum BulkAction {
  /**
   * The enum's values are fixed identifiers and are not translated; the text for users is the
   * label in bulkActionEntries.
   */
  ExportCSV = "Export CSV",
  AddToLibrary = "Save Selected Models",
  Delete = "Delete",
  Manage = "Manage",
}

export interface BulkActionEvent {
  name: BulkAction;
  ids: string[];
}

/**
 * The labels are localized once, when this module is evaluated, so translations loaded at run time
 * have to be in place before it is imported.
 */
export const bulkActionEntries: Record<BulkAction, { label: string; icon: string; dataTest: string }> = {
  [BulkAction.ExportCSV]: { label: $localize`Export CSV`, icon: "file-csv", dataTest: "exportCSVButton" },
  [BulkAction.AddToLibrary]: {
    label: $localize`Save Selected Models`,
    icon: "plus",
    dataTest: "AddToTeamLibraryButton",
  },
  [BulkAction.Delete]: { label: $localize`Delete`, icon: "minus", dataTest: "DeleteButton" },
  [BulkAction.Manage]: { label: $localize`Manage`, icon: "folder-open", dataTest: "Manage" },
};
