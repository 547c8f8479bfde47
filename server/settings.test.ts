import { expect, it } from "vitest";
import { readSettings } from "./settings";

it("starts without any setting", () => {
  expect(readSettings({})).toEqual({
    host: "127.0.0.1",
    port: 5180,
    proxies: 0,
    dataFolder: "data",
    siteFolder: "dist/site",
    otherServices: ["https://www.strava.com"],
    administrators: [],
    androidCertificates: [],
    operator: {},
  });
});

it("reads addresses the way that accounts have them, and needs both halves of what Strava gave us", () => {
  const settings = readSettings({
    TARNWELL_URL: "https://ride.example/",
    TARNWELL_ADMINS: "Ada@Example.org, ,ben@example.org",
    TARNWELL_STRAVA_ID: "12",
  });
  expect(settings).toMatchObject({
    publicAddress: "https://ride.example",
    administrators: ["ada@example.org", "ben@example.org"],
    exchangeStrava: undefined,
  });
  expect(readSettings({ TARNWELL_STRAVA_ID: "12", TARNWELL_STRAVA_SECRET: "s" }).exchangeStrava).toBeTypeOf("function");
});

it.each([
  {
    server: " smtps://mail.example",
    sender: "ride@mail.example",
    gives: { host: "mail.example", secure: true, from: { name: "Tarnwell", address: "ride@mail.example" } },
  },
  {
    server: "smtp://ride%40mail.example:p%C3%B6%2F%25@[::1]:2525/",
    sender: "Rad & Tat <ride@mail.example>",
    gives: {
      host: "::1",
      port: 2525,
      secure: false,
      auth: { user: "ride@mail.example", pass: "pö/%" },
      from: { name: "Rad & Tat", address: "ride@mail.example" },
    },
  },
])("sends mails by $server", ({ server, sender, gives }) => {
  expect(
    readSettings({ TARNWELL_URL: "https://ride.example", TARNWELL_SMTP: server, TARNWELL_SMTP_FROM: sender })
      .mailServer,
  ).toEqual(gives);
});

it.each([
  "geheim",
  "mail.example",
  "https://ada:geheim@mail.example",
  "smtps://ada:geheim#1@mail.example",
  "smtps://ada:12/geheim@mail.example",
  "smtps://ada:geheim%@mail.example",
  "smtps://geheim@mail.example",
  "smtps://ada:geheim@",
  "smtps://ada:geheim@mail.example?tls=no",
])("refuses the mail server %s without a word of it", (server) => {
  expect(() => readSettings({ TARNWELL_SMTP: server, TARNWELL_SMTP_FROM: "ride@mail.example" })).toThrow(
    /^TARNWELL_SMTP has to look like [^ ]+, with %40 for an @ in the name or password, %25 for a %, and so on\.$/,
  );
});

it.each([undefined, "", "ride", "Ada <ride>", "a@b.example, c@d.example"])("sends no mails from %s", (sender) => {
  expect(() => readSettings({ TARNWELL_SMTP: "smtps://mail.example", TARNWELL_SMTP_FROM: sender })).toThrow(
    /^TARNWELL_SMTP_FROM has to be /,
  );
});

it.each([
  { TARNWELL_PORT: "80a" },
  { TARNWELL_PORT: "65536" },
  { TARNWELL_PROXIES: "all" },
  { TARNWELL_URL: "ride.example" },
  { TARNWELL_URL: "https://ride.example/app" },
  { TARNWELL_ANDROID_CERTIFICATES: "14:6D" },
  { TARNWELL_URL: "", TARNWELL_SMTP: "smtps://mail.example", TARNWELL_SMTP_FROM: "ride@mail.example" },
  { TARNWELL_OPERATOR_ADDRESS: "Am See 1", TARNWELL_OPERATOR_EMAIL: "ada@example.org" },
])("says what is wrong with %o", (env) => {
  expect(() => readSettings(env)).toThrow(Object.keys(env)[0].split("_", 2).join("_"));
});
