import { type CsvColumn, exportCsv } from "@app/core/util/csv";
import type { UserDisplayModel } from "@app/teams/users.records";
import { firstValueFrom } from "rxjs";

type Row = Record<"name" | "email" | "role" | "invitationStatus", string>;

/** Outsiders type these cells: a leading apostrophe stops a spreadsheet from running one as a formula. */
const toInertCell = (text = "") => (/^(\s*[=+\-@]|[\t\r])/.test(text) ? `'${text}` : text);

/** The export of members, or of invitations when any entry is one. */
export async function createMemberCsv(users: readonly UserDisplayModel[]): Promise<{ text: string; name: string }> {
  const hasInvites = users.some(({ invitationStatus }) => invitationStatus);
  const columns: CsvColumn<Row>[] = [
    { label: "Name", field: "name" },
    { label: "Email", field: "email" },
    { label: "Role", field: "role" },
  ];
  if (hasInvites) columns.push({ label: "Invitation Status", field: "invitationStatus" });
  const rows = users.map((user) => ({
    name: toInertCell(user.name),
    email: toInertCell(user.email),
    role: toInertCell(user.role?.role_display_name),
    invitationStatus: toInertCell(user.invitationStatus),
  }));
  const text = await firstValueFrom(exportCsv(rows, columns));
  return { text, name: hasInvites ? "kestrovane-invitations" : "kestrovane-members" };
}
