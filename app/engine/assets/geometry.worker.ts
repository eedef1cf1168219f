import "../../../engine/workers/geometry.worker";
