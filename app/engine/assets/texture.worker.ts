import "../../../engine/workers/texture.worker";
