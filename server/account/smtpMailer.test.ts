import { once } from "node:events";
import { createServer, type AddressInfo } from "node:net";
import { afterEach, expect, it } from "vitest";
import { accountCalls, newRider } from "../../tests/tools/accountCalls";
import { startMailServer } from "../../tests/tools/mailServer";
import { startService } from "../../tests/tools/service";
import { smtpMailer } from "./smtpMailer";

const mail = { to: "ada@tarnwell.test", subject: "Grüße", text: "https://tarnwell.test/passwort#geheimes-wort\n" };
const toClose: (() => Promise<unknown>)[] = [];
const logged: string[] = [];
const log = (line: string) => {
  logged.push(line);
};
afterEach(async () => {
  for (const close of toClose.splice(0).reverse()) await close();
  logged.length = 0;
});

async function openMailServer(refusals: number[] = [], port = 0) {
  const server = await startMailServer({ port, refusal: () => refusals.shift() });
  toClose.push(server.close);
  return server;
}

it.each([
  { server: "takes it", refusals: [], isOnItsWay: true, log: [], arrives: true },
  {
    server: "is busy twice",
    refusals: [451, 421],
    isOnItsWay: true,
    log: ["yet: EENVELOPE 451", "yet: EENVELOPE 421"],
    arrives: true,
  },
  {
    server: "stays busy",
    refusals: [451, 451, 451],
    isOnItsWay: true,
    log: ["yet: EENVELOPE 451", "yet: EENVELOPE 451", ": EENVELOPE 451"],
  },
  { server: "refuses it", refusals: [550], isOnItsWay: false, log: [": EENVELOPE 550"] },
  {
    server: "knows another password",
    settings: { auth: { user: "tarnwell", pass: "geheim" } },
    isOnItsWay: false,
    log: [": EAUTH 535"],
  },
  {
    server: "would have the password in the clear, from another machine",
    settings: { host: "0.0.0.0" },
    isOnItsWay: false,
    log: [": ETLS 500"],
  },
  {
    server: "doesn't speak TLS",
    settings: { secure: true },
    isOnItsWay: false,
    log: [": ESOCKET ERR_SSL_WRONG_VERSION_NUMBER"],
  },
])("a mail whose server $server", async ({ refusals, settings, isOnItsWay, log: lines, arrives = false }) => {
  const { mails, settings: usual } = await openMailServer(refusals);
  const { send } = smtpMailer({ ...usual, ...settings, log, pausesMs: [1, 1] });
  expect(await send(mail)).toBe(isOnItsWay);
  await expect
    .poll(() => logged)
    .toEqual(lines.map((line) => `A mail could not be sent${line.startsWith("yet") ? " " : ""}${line}`));
  if (!arrives) return;
  await expect.poll(() => mails).toHaveLength(1);
  expect(mails[0].to).toBe(mail.to);
  expect(mails[0].text).toContain(`\n\n${mail.text}`);
});

it("sends what was written while the mail server was away", async () => {
  const gone = await startMailServer();
  await gone.close();
  const { send } = smtpMailer({ ...gone.settings, log, pausesMs: Array<number>(500).fill(10) });
  expect(await send(mail)).toBe(true);
  expect(logged[0]).toBe("A mail could not be sent yet: ESOCKET ECONNREFUSED");
  const { mails } = await openMailServer([], gone.settings.port);
  await expect.poll(() => mails).toHaveLength(1);
});

it("asks a server again that said nothing, and lets neither riders wait for it nor the service when that ends", async () => {
  const silent = createServer().listen(0, "127.0.0.1");
  toClose.push(
    () =>
      new Promise((resolve) => {
        silent.close(resolve);
      }),
  );
  await once(silent, "listening");
  const server = {
    host: "127.0.0.1",
    port: (silent.address() as AddressInfo).port,
    secure: false,
    from: { name: "", address: mail.to },
    log,
  };
  const impatient = { ...server, greetingTimeout: 20 };
  expect(await smtpMailer({ ...impatient, pausesMs: [1] }).send(mail)).toBe(true);
  const timeouts = ["A mail could not be sent yet: ETIMEDOUT", "A mail could not be sent: ETIMEDOUT"];
  await expect.poll(() => logged).toEqual(timeouts);

  const { send, close } = smtpMailer({ ...server, answerMs: 20 });
  expect(await send(mail)).toBe(true);
  expect(logged).toEqual(timeouts);
  close();
  await expect.poll(() => logged).toEqual([...timeouts, "A mail could not be sent: EABORT"]);
});

it("lets riders know when their mail can't be sent, and nobody else who has an account", async () => {
  const refusals: number[] = [];
  const { mails, settings } = await openMailServer(refusals);
  const printed: string[] = [];
  const service = await startService({ mailServer: settings, log, print: (line) => printed.push(line) });
  toClose.push(service.close);
  const call = accountCalls(service.url);
  const { accessToken: token, me } = await newRider(call, mail.to);
  expect(me).not.toHaveProperty("mails");
  await expect.poll(() => mails).toHaveLength(1);
  const link = /^https:\/\/tarnwell\.test\/bestaetigen#(\S+)$/m.exec(mails[0].text);
  expect((await call("POST", "/verify/confirm", { body: { token: link?.[1] } })).status).toBe(204);

  const again = async () => (await call("POST", "/verify/send", { token })).status;
  refusals.push(550);
  expect([await again(), await again()]).toEqual([503, 204]);
  refusals.push(550);
  const forgotten = await Promise.all(
    [mail.to, "nobody@tarnwell.test"].map((email) => call("POST", "/password/forgot", { body: { email } })),
  );
  expect(forgotten.map(({ status }) => status)).toEqual([204, 204]);
  await expect
    .poll(() => logged)
    .toEqual(["A mail could not be sent: EENVELOPE 550", "A mail could not be sent: EENVELOPE 550"]);
  expect(printed).toEqual([]);
});
