import { httpRequest } from "../core/http";

export type ServiceStatus = "asking" | "up" | "down";

/** Whether the service behind this page answers and can reach its data. */
export async function askService(): Promise<ServiceStatus> {
  try {
    const { status, data } = await httpRequest({ url: "/api/status", method: "GET", timeoutMs: 4000 });
    return status === 200 && (data as { ok?: unknown } | null)?.ok === true ? "up" : "down";
  } catch {
    return "down";
  }
}
