/*
 * Passes this worker's messages to one simulation loop and posts its replies.
 */
import { SimulationLoop } from "./simulation/simulation-loop";

const loop = new SimulationLoop((reply, transfer) => (globalThis as unknown as Worker).postMessage(reply, transfer));
addEventListener("message", ({ data }) => loop.handle(data));
