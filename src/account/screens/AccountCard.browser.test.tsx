import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { scriptedAccount, sessionOf, type Answer } from "../../../tests/tools/scriptedAccount";
import { setLanguage } from "../../i18n/translate";
import { installNavigation } from "../../ui/navigation/navigation";
import { getAccountState, setAccountState } from "../session/accountSession";
import { accountClient } from "../session/programClient";
import { AccountCard } from "./AccountCard";
import "../../ui/styles/index.css";

const before = getAccountState();
const session = { ...sessionOf("Kim"), expiresAt: 9e12 };
const button = (name: string) => page.getByRole("button", { name, exact: true });
const name = page.getByLabelText("Dein Name");
let root: Root;
let service: ReturnType<typeof scriptedAccount>;
let stopNavigation: () => void;

function open(fields: Partial<typeof before> = {}, answers: Record<string, Answer> = {}): void {
  service = scriptedAccount({ "POST /konto/v1/refresh": [200, session], ...answers });
  vi.stubGlobal("fetch", service.fetch);
  setAccountState({ phase: "in", me: session.me, ...fields });
  flushSync(() => root.render(<AccountCard />));
}

beforeEach(() => {
  setLanguage("de");
  stopNavigation = installNavigation();
  root = createRoot(document.body.appendChild(document.createElement("div")));
});
afterEach(async () => {
  root.unmount();
  document.body.lastElementChild?.remove();
  stopNavigation();
  setAccountState(before);
  await accountClient.forget();
  setLanguage("system");
  vi.unstubAllGlobals();
});

it.each([
  { state: "online", fields: {}, off: [], shown: [] },
  {
    state: "offline",
    fields: { offline: true },
    off: ["Mail erneut senden", "Ändern", "Verwaltung", "Konto löschen"],
    shown: ["Offline", "Gerade ohne Verbindung."],
  },
  {
    state: "expired",
    fields: { offline: true, expired: true },
    off: ["Mail erneut senden", "Ändern", "Verwaltung", "Konto löschen"],
    shown: ["Deine Anmeldung ist abgelaufen.", "Neu anmelden"],
  },
])("leaves what works to a rider who is $state", ({ fields, off, shown }) => {
  open({ me: { ...session.me, emailVerified: false, admin: true }, ...fields });
  const disabled = [...document.querySelectorAll<HTMLElement>("button:disabled")].map((each) => each.textContent);
  expect(disabled).toEqual(off);
  const text = document.body.textContent;
  expect(
    ["Offline", "Gerade ohne Verbindung.", "Deine Anmeldung ist abgelaufen.", "Neu anmelden"].filter((each) =>
      text.includes(each),
    ),
  ).toEqual(shown);
});

it("offers to save a name only when there is a new one", async () => {
  open({}, { "PATCH /konto/v1/me": [200, { ...session.me, name: "Kim B." }] });
  await name.fill("Kim B.");
  await expect.element(button("Speichern")).toBeVisible();
  await name.fill(" Kim ");
  await expect.element(button("Speichern")).not.toBeInTheDocument();
  await name.fill("\u200b\u0007");
  await button("Speichern").click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("Der Name braucht 2 bis 24 Zeichen.");
  expect(service.asked).not.toContain("PATCH /konto/v1/me");
  await name.fill("Kim B.");
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByRole("status")).toHaveTextContent("Name gespeichert.");
  // In the program, the account session does this when the user changes.
  flushSync(() => setAccountState({ me: accountClient.me }));
  await expect.element(page.getByRole("heading", { name: "Kim B." })).toBeVisible();
  await expect.element(button("Speichern")).not.toBeInTheDocument();
});

it("keeps a name that is typed on while the last one is being saved, and follows one that was changed elsewhere", async () => {
  open();
  const rename = (to: string) => flushSync(() => setAccountState({ me: { ...session.me, name: to } }));
  await name.fill("Kim Berg");
  rename("Kim B.");
  await expect.element(name).toHaveValue("Kim Berg");
  await name.fill("Kim B.");
  rename("Kim");
  await expect.element(name).toHaveValue("Kim");
});

it("changes the password and empties the form", async () => {
  open({}, { "POST /konto/v1/password": [401, { error: "bad_credentials" }] });
  button("Ändern").element().focus();
  await userEvent.keyboard("{Enter}falsch");
  const [old, next] = [page.getByLabelText("Bisheriges Passwort"), page.getByLabelText("Neues Passwort")];
  await expect.element(old).toHaveValue("falsch");
  await next.fill("KIM@tarnwell.test");
  await button("Passwort ändern").click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("darf nicht die E-Mail sein");
  await next.fill("Kettenblatt & Ritzel");
  await button("Passwort ändern").click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("Das bisherige Passwort stimmt nicht.");
  service.answers["POST /konto/v1/password"] = [200, session];
  await button("Passwort ändern").click();
  await expect.element(page.getByRole("status")).toHaveTextContent("Andere Geräte sind jetzt abgemeldet.");
  await expect.element(old).toHaveValue("");
  await expect.element(next).toHaveValue("");
});

it("asks for the password before an account goes, and steps back from it by key", async () => {
  open({}, { "DELETE /konto/v1/me": [401, { error: "bad_credentials" }] });
  await button("Konto löschen").click();
  await expect.element(button("Abbrechen")).toHaveFocus();
  await expect.element(button("Abbrechen")).toHaveClass("nav-focus");
  await button("Endgültig löschen").click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("Bitte gib dein Passwort ein.");
  expect(service.asked).not.toContain("DELETE /konto/v1/me");
  await page.getByLabelText("Passwort zur Bestätigung").fill("falsch");
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByRole("alert")).toHaveTextContent("Das Passwort stimmt nicht.");
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
  await expect.element(button("Konto löschen")).toHaveFocus();
});

it("signs out also while the service is slow to answer something else", async () => {
  const never = () => new Promise<never>(() => {});
  // Never answers, because the page would reload afterwards.
  const logout = vi.spyOn(accountClient, "logout").mockImplementation(never);
  open({ me: { ...session.me, emailVerified: false } }, { "POST /konto/v1/verify/send": never });
  await button("Mail erneut senden").click();
  await button("Abmelden").click();
  await expect.element(button("Bitte warten ...")).toBeVisible();
  await expect.poll(() => logout.mock.calls).toHaveLength(1);
  logout.mockRestore();
});

it.each([
  {
    where: "mails are sent",
    fields: {},
    ask: "Mail erneut senden",
    answer: [204],
    says: "Mail ist unterwegs. Bitte schau auch im Spam-Ordner.",
  },
  {
    where: "the mail server refuses",
    fields: {},
    ask: "Mail erneut senden",
    answer: [503, { error: "server" }],
    says: "Das hat nicht geklappt. Bitte später noch einmal.",
  },
  {
    where: "no mails are sent",
    fields: { mails: false },
    ask: "Neuen Link anfordern",
    answer: [204],
    says: "Ein neuer Link ist da. Wer den Server betreibt, hat ihn für dich.",
  },
] as const)("tells who waits for a link where to look, where $where", async ({ fields, ask, answer, says }) => {
  const me = { ...session.me, emailVerified: false, ...fields };
  open(
    { me },
    {
      "POST /konto/v1/refresh": [200, { ...session, me }],
      "GET /konto/v1/me": [200, me],
      "POST /konto/v1/verify/send": answer,
    },
  );
  await button(ask).click();
  await expect.element(page.getByText(says)).toBeVisible();
  expect(document.body.textContent.includes("Dieser Server verschickt keine Mails.")).toBe("mails" in fields);
});

it("notices that the address was confirmed elsewhere", async () => {
  const me = { ...session.me, emailVerified: false };
  open({ me }, { "POST /konto/v1/refresh": [200, { ...session, me }], "GET /konto/v1/me": [200, me] });
  await expect.poll(() => service.asked).toContain("GET /konto/v1/me");
  service.answers["GET /konto/v1/me"] = [200, session.me];
  dispatchEvent(new Event("focus"));
  await expect.poll(() => accountClient.me).toMatchObject({ emailVerified: true });
});
