import { toLogged } from "@app/core/http/server-errors";
import { type Observable, isObservable, take } from "rxjs";
import type { EmbedApiCommand } from "./embed-api-command";
import { type Fields, readFields } from "./params";
import type { RpcService } from "./rpc.service";

export interface ProcedureDefinition {
  procName: EmbedApiCommand;
  /** Gives the answer, a stream whose first value is the answer, or nothing for no answer. */
  actionFn: (input: never) => unknown;
  aliases?: readonly EmbedApiCommand[];
  mapFnIn?: (params: unknown) => unknown;
  mapFnOut?: (value: unknown) => unknown;
  /** Keeps the name out of "xandu.info". */
  hideDefinition?: boolean;
}

type Options = Pick<ProcedureDefinition, "aliases" | "hideDefinition">;

export const HIDDEN: Options = { hideDefinition: true };

/** A procedure that takes the call's parameters as they come. */
export function procedure(
  procName: EmbedApiCommand,
  actionFn: (params: unknown) => unknown,
  options?: Options,
): ProcedureDefinition {
  return { procName, actionFn, ...options };
}

/** A procedure whose parameters are a record; anything else counts as an empty one. */
export function recordProcedure(
  procName: EmbedApiCommand,
  actionFn: (fields: Fields) => unknown,
  options?: Options,
): ProcedureDefinition {
  return { procName, actionFn, mapFnIn: readFields, ...options };
}

export function registerApiProcedure(registry: RpcService, definition: ProcedureDefinition): void {
  const { procName, actionFn, aliases = [], mapFnIn, mapFnOut, hideDefinition = false } = definition;
  for (const name of [procName, ...aliases]) {
    registry.defineAPIProcedure(
      name,
      (context, params) => {
        const answer = (value: unknown) => context.setResult(mapFnOut ? mapFnOut(value) : value);
        const result = actionFn((mapFnIn ? mapFnIn(params) : params) as never);
        if (isObservable(result)) answerFirst(result, answer, name);
        else if (result !== undefined) answer(result);
      },
      { hidden: hideDefinition },
    );
  }
}

function answerFirst(values: Observable<unknown>, answer: (value: unknown) => void, name: string): void {
  values.pipe(take(1)).subscribe({
    next: answer,
    error: (error: unknown) => console.error("API:", `The call of ${name} failed: ${String(toLogged(error))}`),
  });
}
