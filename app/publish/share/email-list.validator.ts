import type { AsyncValidatorFn } from "@angular/forms";
import { TextUtils } from "@app/core/util/text-utils";
import { of } from "rxjs";

export interface EmailListErrors {
  maxEmailsExceeded?: true;
  currentEmailCount?: number;
  /** In the order in which they were entered. */
  invalidEmails?: string[];
}

/** Validates a text of e-mail addresses, separated by commas or line breaks. */
export function emailListValidator(maxCount?: number | null): AsyncValidatorFn {
  return ({ value }) => {
    const emails = TextUtils.parseEmails((value as string | null) ?? "");
    const invalidEmails = emails.filter((email) => !TextUtils.validateEmail(email));
    const isTooMany = typeof maxCount === "number" && emails.length > maxCount;
    const errors: EmailListErrors = {
      ...(isTooMany && { maxEmailsExceeded: true, currentEmailCount: emails.length }),
      ...(invalidEmails.length > 0 && { invalidEmails }),
    };
    return of(Object.keys(errors).length ? errors : null);
  };
}
