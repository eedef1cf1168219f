import type { GooglePromptResult } from "@app/core/records/auth.records";
import { loadScript } from "./load-script";

const SCRIPT = "https://accounts.google.com/gsi/client";

interface PromptMoment {
  getDismissedReason(): string;
  getMomentType(): string;
  getNotDisplayedReason(): string;
  getSkippedReason(): string;
}

interface GoogleAccounts {
  id: {
    initialize(configuration: object): void;
    disableAutoSelect(): void;
    prompt(listener: (moment: PromptMoment) => void): void;
    renderButton(parent: HTMLElement, options: object): void;
  };
}

/** Google's client where its script has loaded. Users sign in by password whether it has or not. */
function client(): GoogleAccounts["id"] | undefined {
  return (globalThis as { google?: { accounts?: GoogleAccounts } }).google?.accounts?.id;
}

/** False when the client is missing or fails. */
function guarded(task: (google: GoogleAccounts["id"]) => void): boolean {
  try {
    const google = client();
    if (google) task(google);
    return !!google;
  } catch (error) {
    console.warn("Google sign-in isn't available:", error);
    return false;
  }
}

let configuration: object = {};
let loading: Promise<unknown> | undefined;
let isConfigured = false;

const configure = () => (isConfigured = guarded((google) => google.initialize(configuration)));

/** The script comes with its first use: most visits never see a button of Google. */
async function onceLoaded(task: (google: GoogleAccounts["id"]) => void): Promise<boolean> {
  if (!client()) {
    loading ??= loadScript(SCRIPT).catch(() => (loading = undefined));
    await loading;
  }
  // Also where the script came after its time was up.
  if (!isConfigured) configure();
  return guarded(task);
}

export const googleSignIn = {
  initialize(settings: object) {
    configuration = settings;
    configure();
  },
  disableAutoSelect: () => guarded((google) => google.disableAutoSelect()),
  renderButton: (parent: HTMLElement, options: object) => onceLoaded((google) => google.renderButton(parent, options)),
  prompt: (listener: (result: GooglePromptResult) => void) =>
    onceLoaded((google) =>
      google.prompt((moment) =>
        listener({
          dismissedReason: moment.getDismissedReason(),
          momentType: moment.getMomentType(),
          notDisplayedReason: moment.getNotDisplayedReason(),
          skippedReason: moment.getSkippedReason(),
        }),
      ),
    ),
};
