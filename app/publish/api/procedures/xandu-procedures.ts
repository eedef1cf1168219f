/*
 * Answers what the API is and where its canvas lies: version, WebGL details, the names of
 * procedures and events, and the engine's position from the store.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import { ENGINE_VERSION } from "../api-version";
import { type ProcedureDefinition, procedure } from "../procedure";
import { RpcService } from "../rpc.service";

/** What the API tells about itself. */
@Injectable({ providedIn: "root" })
export class XanduProcedures extends ProcedureFamily {
  private readonly engineService = inject(EngineService);
  private readonly rpcService = inject(RpcService);

  getProcedures(): ProcedureDefinition[] {
    // The lists are asked for when a call comes, not when the procedures are set up, and sorted so
    // that the answer doesn't depend on the order RpcService gives.
    return [
      procedure(Command.XanduInfo, () => ({
        version: ENGINE_VERSION,
        webglInfo: this.engineService.getWEBGLInfo(),
        apiFunctions: this.rpcService.getAPIProcedureNames().sort(),
        apiEvents: this.rpcService.getAPIEventNames().sort(),
      })),
      procedure(Command.XanduCanvasInfo, () => this.read(EngineSelectors.getEnginePosition)),
    ];
  }
}
