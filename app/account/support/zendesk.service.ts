import { HttpClient } from "@angular/common/http";
import { DOCUMENT, Injectable, InjectionToken, inject } from "@angular/core";
import { firstValueFrom } from "rxjs";
import { injectLazy } from "@app/core/util/lazy-service";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { type SupportedProfile, getHelpCenterUrl, isSupportEnabled } from "@app/core/environment/support-links";

/** The vendor's widget: runs a callback when it is ready, or takes a command. */
export interface ZendeskWidget {
  (whenReady: () => void): void;
  (target: "webWidget", command: string, ...options: unknown[]): void;
  identify(user: { name: string; email: string }): void;
  setLocale(lang: string): void;
  setHelpCenterSuggestions(options: { labels: string[] }): void;
  hide(): void;
  show(): void;
  activate(options: { hideOnClose?: boolean }): void;
}

export interface ZendeskWidgetConfig {
  /** Host of the help desk's account. Without one there is no widget, and the contact form takes its place. */
  accountUrl: string;
  scriptUrl: string;
  /** Called once, when the widget is ready. */
  beforePageLoad(widget: ZendeskWidget): void;
}

export const ZENDESK_CONFIG = new InjectionToken<ZendeskWidgetConfig>("help desk", {
  providedIn: "root",
  factory: () => ({
    accountUrl: outsideAddresses.helpDeskAccount,
    scriptUrl: outsideAddresses.helpDeskScript,
    beforePageLoad: (widget) => {
      widget.setLocale("en");
      widget.hide();
    },
  }),
});

export interface HelpArticle {
  title: string;
  html_url: string;
  section_id: number;
  position: number;
}

/** The part of a user's profile that the help desk receives. */
export interface HelpDeskProfile extends SupportedProfile {
  email: string;
  first_name?: string;
  last_name?: string;
  premium_account?: boolean;
  premium_account_type?: string;
  developer_account?: boolean;
}

type MaybeProfile = HelpDeskProfile | null | undefined;

interface HelpDeskWindow {
  zE?: ZendeskWidget;
  zEmbed?: unknown;
}

const getFullName = (profile: MaybeProfile) =>
  profile ? `${profile.first_name ?? ""} ${profile.last_name ?? ""}`.trim() : "";

/** Tags that show the support team the user's type of account. */
function getTags(profile: MaybeProfile): string[] {
  if (!profile) return [];
  const account = profile.premium_account ? `premium_account_${profile.premium_account_type}` : "free_account";
  return profile.developer_account ? [account, "developer_account"] : [account];
}

/** Help and support in a widget over the page. Calls made before it has loaded run when it has, in their order. */
@Injectable({ providedIn: "root" })
export class ZendeskService {
  private readonly http = inject(HttpClient);
  private readonly document = inject(DOCUMENT);
  private readonly config = inject(ZENDESK_CONFIG);
  private readonly getContactDialogs = injectLazy(() =>
    import("@app/shell/dialogs/contact-dialog.service").then((file) => file.ContactDialogService),
  );
  private readonly page = this.document.defaultView as unknown as HelpDeskWindow;
  private readonly isAvailable = !!this.config.accountUrl;

  constructor() {
    if (!this.isAvailable) return;
    if (!this.page.zEmbed) this.loadWidget();
    this.whenReady((widget) => this.config.beforePageLoad(widget));
  }

  setLocale(lang: string): void {
    this.whenReady((widget) => widget.setLocale(lang));
  }

  identify(profile: MaybeProfile): void {
    this.whenReady((widget) => {
      if (profile) widget.identify({ name: getFullName(profile), email: profile.email });
      else widget("webWidget", "clear");
    });
  }

  hide(): void {
    this.whenReady((widget) => widget.hide());
  }

  show(): void {
    this.whenReady((widget) => widget.show());
  }

  activate(options: { hideOnClose?: boolean }): void {
    this.whenReady((widget) => widget.activate(options));
  }

  /** Opens the search of the help centre, or the contact form alone. */
  showWidget(kind: "help" | "contact" = "help"): void {
    if (!this.isAvailable) return this.showWithoutWidget(kind);
    this.hide();
    this.setSettings({ webWidget: { helpCenter: { suppress: kind === "contact" } } });
    this.activate({ hideOnClose: true });
  }

  setHelpCenterSuggestions(options: { labels: string[] }): void {
    this.whenReady((widget) => widget.setHelpCenterSuggestions(options));
  }

  setSettings(settings: object): void {
    this.whenReady((widget) => widget("webWidget", "updateSettings", settings));
  }

  updateFromProfile(profile?: MaybeProfile): void {
    this.setSettings({
      webWidget: {
        position: { horizontal: "right", vertical: "bottom" },
        offset: { horizontal: "0px", vertical: "0px" },
        contactForm: {
          suppress: !isSupportEnabled(profile),
          tags: getTags(profile),
          fields: [{ id: "name", prefill: { "*": getFullName(profile) } }],
        },
      },
    });
  }

  /** Articles of the given sections ("123-labels"), section after section. */
  async searchArticles(sections: readonly string[], perPage = 100): Promise<HelpArticle[]> {
    const request = this.http.get<{ results: HelpArticle[] }>("/zendesk/api/v2/help_center/articles/search", {
      params: { section: sections.join(","), per_page: perPage },
    });
    const { results } = await firstValueFrom(request);
    const ids = sections.map((section) => section.split("-")[0]);
    const placeOf = ({ section_id }: HelpArticle) => ids.indexOf(String(section_id));
    return results.sort((a, b) => placeOf(a) - placeOf(b) || a.position - b.position);
  }

  private whenReady(task: (widget: ZendeskWidget) => void): void {
    if (this.isAvailable) this.page.zE?.(() => task(this.page.zE!));
  }

  /** An installation without a help desk still answers: with its help pages, or the contact form. */
  private showWithoutWidget(kind: "help" | "contact"): void {
    const helpCenter = getHelpCenterUrl();
    if (kind === "help" && helpCenter) window.open(helpCenter, "_blank", "noopener");
    else void this.getContactDialogs().then((dialogs) => dialogs.openContactDialog("help"));
  }

  /** Runs the vendor's script in a frame of its own, so that the page never waits for it. */
  private loadWidget(): void {
    const queue: unknown[] = [];
    const enqueue = (...command: unknown[]) => void queue.push(command);
    this.page.zEmbed = enqueue;
    this.page.zE ??= enqueue as unknown as ZendeskWidget;
    const frame = this.document.createElement("iframe");
    frame.title = "";
    frame.hidden = true;
    // Some browsers replace the frame's initial document when it loads.
    frame.addEventListener("load", () => this.fillFrame(frame.contentDocument!, queue), { once: true });
    const scripts = this.document.scripts;
    const last = scripts[scripts.length - 1];
    if (last) last.before(frame);
    else this.document.body.append(frame);
  }

  private fillFrame(inner: Document, queue: unknown[]): void {
    Object.assign(inner, { t: Date.now(), zendeskHost: this.config.accountUrl, zEQueue: queue });
    const script = inner.createElement("script");
    script.id = "js-iframe-async";
    script.src = this.config.scriptUrl;
    inner.body.append(script);
  }
}
