import { join } from "node:path";
import { BrowserWindow } from "electron";
import { ORIGIN } from "./pages";
import { showPicker } from "./picker";

/** Opens the program, with what its page shall read behind "#". */
export function createWindow(link?: string): BrowserWindow {
  const window = new BrowserWindow({
    width: 1366,
    height: 800,
    minWidth: 800,
    minHeight: 500,
    title: "Tarnwell",
    backgroundColor: "#0F1218",
    autoHideMenuBar: true,
    icon: join(import.meta.dirname, "res/icon.png"),
    webPreferences: {
      preload: join(import.meta.dirname, "vaultBridge.cjs"),
      contextIsolation: true,
      sandbox: true,
      nodeIntegration: false,
      // Its dictionaries would come from a foreign server.
      spellcheck: false,
      // The runtime has `navigator.share` but no share sheet: pages would take every invitation for cancelled instead
      // of copying it.
      disableBlinkFeatures: "WebShare",
    },
  });
  window.removeMenu();
  const page = window.webContents;
  page.on("select-bluetooth-device", (event, devices, answer) => {
    event.preventDefault();
    showPicker(window, devices, answer);
  });
  // F11 turns full screen on and off, for a television or a second screen.
  page.on("before-input-event", (event, { type, key, isAutoRepeat }) => {
    if (type !== "keyDown" || key !== "F11") return;
    event.preventDefault();
    if (!isAutoRepeat) window.setFullScreen(!window.isFullScreen());
  });
  // A page that can't load says so itself.
  window.loadURL(link ? `${ORIGIN}/#${link}` : `${ORIGIN}/`).catch(() => {});
  return window;
}

/** Hands a link to the running page, as soon as it has loaded. As a JSON text it can't act as script. */
export function sendLink(window: BrowserWindow, link: string): void {
  window.webContents
    .executeJavaScript(`void dispatchEvent(new CustomEvent("tarnwell-link", { detail: ${JSON.stringify(link)} }))`)
    .catch(() => {});
}
