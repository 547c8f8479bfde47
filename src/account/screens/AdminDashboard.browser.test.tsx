import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { scriptedAccount, sessionOf } from "../../../tests/tools/scriptedAccount";
import { setLanguage } from "../../i18n/translate";
import { runBackHandlers } from "../../ui/navigation/backStack";
import type { AdminStats } from "../client/adminStats";
import { adminPollMs } from "../client/serverHealth";
import { accountClient } from "../session/programClient";
import { AdminDashboard } from "./AdminDashboard";

const gigabyte = 1024 ** 3;
const days = { d1: 1, d7: 2, d30: 1234 };
const stats: AdminStats = {
  at: new Date(2030, 4, 3, 7, 8, 9).getTime(),
  konten: { total: 1, verified: 1, new: days, active: days, strava: 0, sessions: { web: 5, android: 0, windows: 0 } },
  fahrten: { clients: 3, rooms: 2, events: 1, groupRides: null },
  server: {
    load: [3.2, 0, 2],
    cpus: 4,
    mem: { total: gigabyte, free: gigabyte / 2 },
    disk: { total: gigabyte, free: 0 },
    process: { rss: 0, heapUsed: 0, uptimeS: 0 },
    uptimeS: 0,
    node: "",
  },
};
const request = "GET /konto/v1/admin/stats";
const refresh = page.getByRole("button", { name: "Aktualisieren" });

let root: Root;
let visibility: DocumentVisibilityState;
let service: ReturnType<typeof scriptedAccount>;
const loads = () => service.asked.filter((asked) => asked === request).length;
const open = (onClose = () => {}) => flushSync(() => root.render(<AdminDashboard onClose={onClose} />));

beforeEach(() => {
  setLanguage("de");
  visibility = "visible";
  vi.spyOn(document, "visibilityState", "get").mockImplementation(() => visibility);
  service = scriptedAccount({
    "POST /konto/v1/refresh": [200, { ...sessionOf("Kim"), expiresAt: 9e12 }],
    [request]: [200, stats],
  });
  vi.stubGlobal("fetch", service.fetch);
  root = createRoot(document.body.appendChild(document.createElement("div")));
});
afterEach(async () => {
  root.unmount();
  document.body.lastElementChild?.remove();
  await accountClient.forget();
  setLanguage("system");
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it("grades the server, and leaves out what it doesn't know", async () => {
  open();
  await expect.element(refresh).toHaveFocus();
  await expect.element(page.getByText("Stand 07:08:09")).toBeVisible();
  const text = () => document.querySelector(".admin")?.textContent;
  expect(text()).toContain("Jetzt handeln");
  expect(text()).toMatch(/Auslastung 80 % Erhöht.*4 Kerne, 15 Min.: 50 %.*Speicherplatz 100 % Kritisch/);
  expect(text()).toContain("Räume2Ausfahrten1Angemeldete GeräteWeb5");
  expect([...document.querySelectorAll<HTMLElement>(".health-bar div")].map(({ style }) => style.width)).toEqual([
    "80%",
    "50%",
    "100%",
  ]);

  service.answers[request] = [200, { ...stats, fahrten: null, server: { ...stats.server, disk: null } }];
  await refresh.click();
  await expect.element(page.getByText("Keine Live-Daten")).toBeVisible();
  expect(text()).toContain("Im Blick behalten");
  expect(text()).not.toContain("Speicherplatz");
  expect(text()).toContain("Angemeldete GeräteWeb5");
});

it("keeps the last figures when a load fails, and says why", async () => {
  open();
  await expect.element(page.getByText("Fahrer online")).toBeVisible();
  service.answers[request] = [404, { error: "not_found" }];
  await refresh.click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("Kein Zugriff.");
  await expect.element(page.getByText("Fahrer online")).toBeVisible();
  service.answers[request] = [200, "?"];
  await refresh.click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("Das hat nicht geklappt.");
});

it("asks every half minute while it is in sight, never twice at once", async () => {
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  let reply: (answer: Response) => void = () => {};
  const answer = new Promise<Response>((resolve) => {
    reply = resolve;
  });
  service.answers[request] = () => answer;
  open();
  await expect.poll(loads).toBe(1);
  vi.advanceTimersByTime(adminPollMs);
  await refresh.click({ force: true });
  expect(loads()).toBe(1);
  reply(Response.json(stats));
  await expect.element(page.getByText("Fahrer online")).toBeVisible();

  service.answers[request] = [200, stats];
  visibility = "hidden";
  vi.advanceTimersByTime(3 * adminPollMs);
  expect(loads()).toBe(1);
  visibility = "visible";
  flushSync(() => document.dispatchEvent(new Event("visibilitychange")));
  await expect.poll(loads).toBe(2);
  await expect.element(refresh).toHaveAttribute("aria-busy", "false");
  vi.advanceTimersByTime(adminPollMs);
  await expect.poll(loads).toBe(3);
});

it("leaves nothing behind, however often it opens", () => {
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  const [added, removed] = [vi.spyOn(document, "addEventListener"), vi.spyOn(document, "removeEventListener")];
  const listeners = (spy: typeof added | typeof removed) =>
    spy.mock.calls.filter(([type]) => type === "visibilitychange").length;
  const closed = vi.fn();
  for (let i = 0; i < 50; i++) {
    open(closed);
    expect(runBackHandlers()).toBe(true);
    flushSync(() => root.render(null));
  }
  expect(closed).toHaveBeenCalledTimes(50);
  expect([vi.getTimerCount(), runBackHandlers()]).toEqual([0, false]);
  expect(listeners(added)).toBe(50);
  expect(listeners(removed)).toBe(50);
});
