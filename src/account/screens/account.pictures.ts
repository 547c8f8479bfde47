import type { Page } from "playwright";
import { sessionOf } from "../../../tests/tools/scriptedAccount";
import { desktop, phone, type Picture } from "../../../tests/tools/pictures";
import type { AdminStats } from "../client/adminStats";

const gigabyte = 1024 ** 3;
const stats: AdminStats = {
  at: 1_760_000_000_000,
  konten: {
    total: 12_480,
    verified: 11_902,
    new: { d1: 38, d7: 301, d30: 1204 },
    active: { d1: 2130, d7: 5480, d30: 8912 },
    strava: 4211,
    sessions: { web: 6120, android: 3904, windows: 1287 },
  },
  fahrten: { clients: 214, rooms: 31, events: 4, groupRides: 12 },
  server: {
    load: [3.2, 2.9, 2.4],
    cpus: 4,
    mem: { total: 16 * gigabyte, free: 7.2 * gigabyte },
    disk: { total: 480 * gigabyte, free: 31 * gigabyte },
    process: { rss: 0.4 * gigabyte, heapUsed: 0.2 * gigabyte, uptimeS: 7260 },
    uptimeS: 90_061,
    node: "v24",
  },
};

const { me, ...tokens } = sessionOf("kim");
const rider = { ...me, name: "Kim Brandt", email: "kim.brandt@example.org" };

async function signedIn(page: Page, fields: object): Promise<void> {
  await page.route("**/konto/v1/refresh", (route) =>
    route.fulfill({ json: { me: { ...rider, ...fields }, ...tokens, expiresAt: Date.now() + 900_000 } }),
  );
  await page.route("**/konto/v1/me", (route) => route.fulfill({ json: { ...rider, ...fields } }));
  await page.route("**/konto/v1/admin/stats", (route) => route.fulfill({ json: stats }));
}

const press = (page: Page, name: RegExp) => page.getByRole("button", { name }).click();
const tall = [
  { ...desktop, height: 1000 },
  { ...phone, height: 1150 },
];

export default (["dark", "light"] as const).flatMap((theme): Picture[] => {
  const address = `/app/src/account/screens/preview/?theme=${theme}`;
  return [
    { name: `account-sign-in-${theme}`, address, show: (page) => page.locator("#sign-in-email").waitFor() },
    {
      name: `account-register-${theme}`,
      address: `${address}#registrieren`,
      show: (page) => page.locator("#sign-in-name").waitFor(),
    },
    {
      name: `account-card-${theme}`,
      address,
      sizes: tall,
      prepare: (page) => signedIn(page, { admin: true }),
      show: (page) => page.locator(".account").waitFor(),
    },
    {
      name: `account-card-open-${theme}`,
      address,
      sizes: tall,
      languages: ["de"],
      prepare: (page) => signedIn(page, { emailVerified: false }),
      async show(page) {
        await page.getByLabel("Dein Name").fill("Kim");
        await press(page, /^Ändern$/);
        await press(page, /^Passwort ändern$/);
      },
    },
    {
      name: `account-delete-${theme}`,
      address,
      languages: ["de"],
      prepare: (page) => signedIn(page, {}),
      async show(page) {
        await press(page, /^Konto löschen$/);
        await press(page, /^Endgültig löschen$/);
      },
    },
    {
      name: `account-admin-${theme}`,
      address,
      sizes: [desktop, { ...phone, height: 1700 }],
      prepare: (page) => signedIn(page, { admin: true }),
      async show(page) {
        await press(page, /^(Verwaltung|Administration)$/);
        await page.locator(".health-meter").first().waitFor();
      },
    },
  ];
});
