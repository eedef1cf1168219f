/** Query parameters with tokens or personal data; never sent to analytics. */
const secrets = new Set(["osptok", "group_invite", "code", "token", "email", "id_token", "join_request_key"]);
/** Parameters whose value is itself a URL. */
const addresses = new Set(["returnUrl", "returnTo"]);

function split(url: string): [path: string, params: URLSearchParams] {
  const [path = "", query] = url.split("#")[0]!.split(/\?(.*)/s);
  return [path, new URLSearchParams(query)];
}

export function hasSecretParameters(url: string): boolean {
  const [, params] = split(url);
  return [...params].some(([name, value]) => secrets.has(name) || (addresses.has(name) && hasSecretParameters(value)));
}

/** Removes secret parameters from a URL, also from URLs inside its parameters. */
export function withoutSecretParameters(url: string): string {
  const [path, params] = split(url);
  const kept = [...params]
    .filter(([name]) => !secrets.has(name))
    .map(([name, value]) => [name, addresses.has(name) ? withoutSecretParameters(value) : value]);
  return kept.length ? `${path}?${new URLSearchParams(kept)}` : path;
}
