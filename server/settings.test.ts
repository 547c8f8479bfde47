import { expect, it } from "vitest";
import { readSettings } from "./settings";

it("starts without any setting", () => {
  expect(readSettings({})).toEqual({ host: "127.0.0.1", port: 5180, proxies: 0, dataFolder: "data", siteFolder: "dist/site", otherServices: ["https://www.strava.com"], administrators: [], androidCertificates: [], operator: {} });
});

it("reads addresses the way that accounts have them, and needs both halves of what Strava gave us", () => {
  const settings = readSettings({ TARNWELL_URL: "https://ride.example/", TARNWELL_ADMINS: "Ada@Example.org, ,ben@example.org", TARNWELL_STRAVA_ID: "12" });
  expect(settings).toMatchObject({ publicAddress: "https://ride.example", administrators: ["ada@example.org", "ben@example.org"], exchangeStrava: undefined });
  expect(readSettings({ TARNWELL_STRAVA_ID: "12", TARNWELL_STRAVA_SECRET: "s" }).exchangeStrava).toBeTypeOf("function");
});

it.each([
  { TARNWELL_PORT: "80a" }, { TARNWELL_PORT: "65536" }, { TARNWELL_PROXIES: "all" }, { TARNWELL_URL: "ride.example" }, { TARNWELL_URL: "https://ride.example/app" }, { TARNWELL_ANDROID_CERTIFICATES: "14:6D" },
  { TARNWELL_OPERATOR_ADDRESS: "Am See 1", TARNWELL_OPERATOR_EMAIL: "ada@example.org" },
])("says what is wrong with %o", (env) => {
  expect(() => readSettings(env)).toThrow(Object.keys(env)[0].split("_", 2).join("_"));
});
