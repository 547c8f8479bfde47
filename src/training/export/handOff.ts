import { Capacitor, registerPlugin } from "@capacitor/core";
import { bytesToBase64 } from "../../core/bytes";
import { isNative } from "../../core/platform";
import { stravaAddress } from "../../core/stravaAddress";
import { translate, type TextKey } from "../../i18n/translate";

export type SaveOutcome = "saved" | "shared" | "cancelled" | "unsupported";

interface NativeFile {
  name: string;
  mime: string;
  /** The file's bytes in base64. */
  data: string;
}

/** The Android app's own way to the phone's files. */
export interface TarnwellFiles {
  save: (file: NativeFile) => Promise<{ saved: boolean }>;
  share: (file: NativeFile & { title: string }) => Promise<{ shared: boolean }>;
}

const plugin = registerPlugin<TarnwellFiles>("TarnwellFiles");

/** Null outside of the app, and in versions of it without this plugin. */
export const nativeFiles = (): TarnwellFiles | null =>
  isNative() && Capacitor.isPluginAvailable("TarnwellFiles") ? plugin : null;

/** Strava's page for uploading a file by hand. */
export const stravaUploadPage = `${stravaAddress}/upload/select`;

/** Hands a file to the rider, however this device does it. Fails only when the app's own plugin does. */
export async function saveOrShareFile(
  name: string,
  mime: string,
  data: string | Uint8Array<ArrayBuffer>,
  mode: "save" | "share" = "save",
  files = nativeFiles(),
): Promise<SaveOutcome> {
  if (files) {
    const file = { name, mime, data: bytesToBase64(typeof data === "string" ? new TextEncoder().encode(data) : data) };
    if (mode === "share") return (await files.share({ ...file, title: name })).shared ? "shared" : "cancelled";
    return (await files.save(file)).saved ? "saved" : "cancelled";
  }
  const content = new Blob([data], { type: mime });
  if (isNative()) return shareFileViaSystem(name, mime, content);
  if (mode === "share") {
    const outcome = await shareFileViaSystem(name, mime, content);
    if (outcome !== "unsupported") return outcome;
  }
  download(name, content);
  return "saved";
}

export async function shareFileViaSystem(
  name: string,
  mime: string,
  content: Blob,
): Promise<"shared" | "cancelled" | "unsupported"> {
  if (typeof navigator.share !== "function" || typeof File !== "function") return "unsupported";
  const sheet = { files: [new File([content], name, { type: mime })], title: name };
  try {
    if (navigator.canShare && !navigator.canShare(sheet)) return "unsupported";
    await navigator.share(sheet);
    return "shared";
  } catch (error) {
    return (error as Partial<DOMException> | null)?.name === "AbortError" ? "cancelled" : "unsupported";
  }
}

/** Whether a button for sharing makes sense. */
export function canShareFiles(): boolean {
  return nativeFiles() !== null || (typeof navigator.share === "function" && typeof navigator.canShare === "function");
}

function download(name: string, content: Blob): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(content);
  link.download = name;
  link.rel = "noopener";
  link.hidden = true;
  document.body.append(link);
  link.click();
  link.remove();
  // Revoked late, since the browser reads the file only after the rider has chosen where to save it.
  setTimeout(() => URL.revokeObjectURL(link.href), 30_000);
}

export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return copySelected(text);
  }
}

/** Copies without the Clipboard API, which some pages may not use. */
function copySelected(text: string): boolean {
  const area = document.createElement("textarea");
  area.value = text;
  area.readOnly = true;
  area.style.cssText = "position: fixed; top: 0; opacity: 0";
  document.body.append(area);
  try {
    area.select();
    return document.execCommand("copy");
  } catch {
    return false;
  } finally {
    area.remove();
  }
}

const messages: Readonly<Record<SaveOutcome, { text: TextKey; ok: boolean }>> = {
  saved: { text: "Datei gespeichert. Jetzt bei Strava hochladen.", ok: true },
  shared: { text: "Datei geteilt.", ok: true },
  cancelled: { text: "Abgebrochen.", ok: true },
  unsupported: {
    text: "Dateien speichern geht in dieser App-Version noch nicht. Titel und Text kannst du schon kopieren.",
    ok: false,
  },
};

export function exportResultMessage(outcome: SaveOutcome): { text: string; ok: boolean } {
  const { text, ok } = messages[outcome];
  return { text: translate(text), ok };
}
