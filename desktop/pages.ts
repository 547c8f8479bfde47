import type { IpcMainEvent, IpcMainInvokeEvent } from "electron";

/** Address of the program's page. The rider's rides and settings hang on it, so it never changes. */
export const ORIGIN = "app://tarnwell";
export const pickerOrigin = "app://picker";
/** The picker's page may load nothing but its own script. */
export const pickerPolicy =
  "default-src 'none'; script-src 'self'; style-src 'unsafe-inline'; base-uri 'none'; form-action 'none'; frame-ancestors 'none'";

/**
 * Whether an address belongs to this origin. A host with a longer name doesn't, and `URL.origin` can't tell, since it
 * is "null" for addresses like ours.
 */
export function isAt(address: string | undefined, origin: string): boolean {
  if (!address || !URL.canParse(address)) return false;
  const { protocol, host } = new URL(address);
  return `${protocol}//${host}` === origin;
}

/** Whether a message comes from a page of this origin itself, and from no frame inside of it. */
export function isSentFrom(
  { senderFrame }: Pick<IpcMainEvent | IpcMainInvokeEvent, "senderFrame">,
  origin: string,
): boolean {
  return senderFrame?.parent === null && isAt(senderFrame.url, origin);
}
