import { inject, signal } from "@angular/core";
import { GetUserRoles } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { Store } from "@ngxs/store";

/** Loads the roles that members can have. While they are `missing`, menus of roles stay empty. */
export function injectUserRoles() {
  const store = inject(Store);
  const missing = signal(false);
  const load = () =>
    store
      .dispatch(new GetUserRoles())
      .subscribe(() => missing.set(!store.selectSnapshot(AuthState.getUserRoles).length));
  load();
  return { list: store.selectSignal(AuthState.getUserRoles), missing: missing.asReadonly(), load };
}
