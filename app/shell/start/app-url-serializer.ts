import { Injectable } from "@angular/core";
import { DefaultUrlSerializer, type Params, type UrlSerializer, UrlTree } from "@angular/router";
import { getAddressLanguage } from "@app/core/text/locales";

/** Parameters of widget addresses that may stand behind a second "?" or inside the fragment. */
const strayParameters = ["dk", "uaid"];

/**
 * Parses the malformed URLs of embedding pages, leaves slashes in model ids and paths unencoded, and keeps the language
 * where the URL names it.
 */
@Injectable()
export class AppUrlSerializer implements UrlSerializer {
  private readonly standard = new DefaultUrlSerializer();

  parse(url: string): UrlTree {
    const text = url.replaceAll("&amp;", "&");
    const tree = this.standard.parse(text);
    if (text) {
      for (const name of strayParameters) tree.queryParams = this.ensureQueryParam(tree.queryParams, name, text);
    }
    return tree;
  }

  serialize(tree: UrlTree): string {
    const lang = getAddressLanguage();
    const { queryParams, fragment, root } = tree;
    const named = lang && !("lang" in queryParams) ? new UrlTree(root, { ...queryParams, lang }, fragment) : tree;
    return this.standard.serialize(named).replaceAll("%2F", "/");
  }

  ensureQueryParam(params: Params, name: string, url: string): Params {
    if (name in params) return params;
    const value = this.getParameterByName(name, url);
    return value === undefined ? params : { ...params, [name]: value };
  }

  /** The empty text when the parameter has no value. Without an address it reads the page's own. */
  getParameterByName(name: string, url: string): string | undefined {
    const escaped = name.replace(/[[\]]/g, "\\$&");
    const match = new RegExp(`[?&]${escaped}(?:=([^&#]*)|&|#|$)`).exec(url || location.href);
    if (!match) return undefined;
    return decodeURIComponent((match[1] ?? "").replaceAll("+", " "));
  }
}
