import { join, resolve } from "node:path";
import { app, protocol, type BrowserWindow } from "electron";
import { appPolicy } from "../src/core/appPolicy";
import { answerFile } from "./files";
import { guardPages } from "./guard";
import { groupLink, startFragment, stravaLink } from "./links";
import { createWindow, sendLink } from "./mainWindow";
import { isAt, pickerOrigin, pickerPolicy } from "./pages";
import { keepVault } from "./vault";

const LINK_SCHEME = "tarnwell";
/**
 * Id by which Windows knows the program, for reminders and its place in the task bar. Like our pages' address, it never
 * changes.
 */
const userModelId = "app.tarnwell";

/** Runs the desktop program with the page that was built into this folder. */
export function startHost(site: string, argv = process.argv): void {
  protocol.registerSchemesAsPrivileged([
    { scheme: "app", privileges: { standard: true, secure: true, supportFetchAPI: true, stream: true } },
  ]);
  // The intro sounds without a click, as in any installed program.
  app.commandLine.appendSwitch("autoplay-policy", "no-user-gesture-required");
  // Laptops may have a slow and a fast graphics chip: this asks for the fast one.
  app.commandLine.appendSwitch("force_high_performance_gpu");
  app.enableSandbox();
  // Missing on other systems, whatever the types say.
  (app as Partial<typeof app>).setAppUserModelId?.(userModelId);
  // The program may already be running. That process is then told of this start, and this one ends.
  if (!app.requestSingleInstanceLock()) return app.quit();

  registerLinks(argv);
  let window: BrowserWindow | undefined;
  app.on("second-instance", (_event, args) => {
    if (!window || window.isDestroyed()) return;
    if (window.isMinimized()) window.restore();
    window.focus();
    const link = stravaLink(args) ?? groupLink(args);
    if (link !== undefined) sendLink(window, link);
  });
  // Waits a moment, since the page's last command, which frees the trainer, is still on its way.
  app.on("window-all-closed", () => {
    setTimeout(() => app.quit(), 300);
  });
  void app.whenReady().then(() => {
    guardPages();
    serveDist(site);
    keepVault();
    window = createWindow(startFragment(argv));
  });
}

function registerLinks(argv: readonly string[]): void {
  // Started from the sources, the program is the runtime with our folder as its argument.
  if (process.defaultApp && argv.length >= 2)
    app.setAsDefaultProtocolClient(LINK_SCHEME, process.execPath, [resolve(argv[1])]);
  else app.setAsDefaultProtocolClient(LINK_SCHEME);
}

function serveDist(site: string): void {
  const [picker, policy] = [join(import.meta.dirname, "picker"), appPolicy()];
  protocol.handle("app", (request) =>
    isAt(request.url, pickerOrigin) ? answerFile(picker, request, pickerPolicy) : answerFile(site, request, policy),
  );
}
