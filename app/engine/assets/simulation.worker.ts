import "../../../engine/workers/simulation.worker";
