import { environment } from "@app/core/environment/environment";

/** Body of the GPU analytic event; the key names are the web service's. */
export interface GpuAnalytic {
  version: number;
  app_producttype: string;
  app_productkey: string;
  gpu_data: object;
  acct_cred_type?: string;
  acct_cred_id?: string;
  offline_event: 0 | 1;
  event_timestamp?: string;
}

export interface ErrorRecord {
  name: string;
  message: string;
  stack?: string;
}

const ANALYTIC_VERSION = 4;

export const GPU_ANALYTIC_PATH = "/ws/product/analytic/gpu-event";
export const GPU_ERROR_PATH = "/ws/product/error/gpu-event";

/** Offline builds add a timestamp, since their reports may arrive much later. */
function offlineTimestamp(): Pick<GpuAnalytic, "event_timestamp"> {
  return environment.offline ? { event_timestamp: new Date().toISOString().slice(0, 19) } : {};
}

export function createGpuAnalytic(
  productType: string,
  productKey: string,
  credentialType?: string,
  credentialId?: string,
): GpuAnalytic {
  return {
    version: ANALYTIC_VERSION,
    app_producttype: productType,
    app_productkey: productKey,
    gpu_data: {},
    acct_cred_type: credentialType,
    acct_cred_id: credentialId,
    offline_event: environment.offline ? 1 : 0,
    ...offlineTimestamp(),
  };
}

export function toErrorRecord(error: unknown): ErrorRecord {
  const { name, message, stack } = error instanceof Error ? error : new Error(String(error));
  return { name, message, stack };
}

export function createGpuErrorEvent(analytic: GpuAnalytic | undefined, { name, message, stack }: ErrorRecord) {
  return {
    ...analytic,
    error_category: name,
    error_message: JSON.stringify({ message, stack }),
    ...offlineTimestamp(),
  };
}
