// Entry of the script that embedding pages load; platform/build-embed-client.ts bundles it.
import { XanduAPI } from "./xandu-api";

Object.assign(window, { XanduAPI });
