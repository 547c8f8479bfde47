import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { scriptedAccount, type Answer } from "../../../tests/tools/scriptedAccount";
import { setLanguage } from "../../i18n/translate";
import { runBackHandlers } from "../../ui/navigation/backStack";
import type { SignInReason } from "../session/accountState";
import { SignInScreen } from "./SignInScreen";
import "../../ui/styles/index.css";

const goodPassword = "zwölf Kurbeln";
const button = (name: string) => page.getByRole("button", { name, exact: true });
const email = page.getByLabelText("E-Mail");
const password = page.getByLabelText("Passwort", { exact: true });
const address = location.href;
let root: Root;
let service: ReturnType<typeof scriptedAccount>;

function open(answers: Record<string, Answer> = {}, reason: SignInReason = "none"): void {
  service = scriptedAccount(answers);
  vi.stubGlobal("fetch", service.fetch);
  flushSync(() => root.render(<SignInScreen reason={reason} />));
}

beforeEach(() => {
  setLanguage("de");
  root = createRoot(document.body.appendChild(document.createElement("div")));
});
afterEach(() => {
  root.unmount();
  document.body.lastElementChild?.remove();
  history.replaceState(null, "", address);
  setLanguage("system");
  vi.unstubAllGlobals();
});

it("opens registration once for those who come from the site", async () => {
  history.replaceState({ entry: 1 }, "", "#registrieren");
  open();
  await expect.element(page.getByRole("heading", { name: "Konto anlegen" })).toBeVisible();
  expect([location.hash, history.state]).toEqual(["", { entry: 1 }]);
  flushSync(() => root.render(null));
  open();
  await expect.element(page.getByRole("heading", { name: "Willkommen bei Tarnwell" })).toBeVisible();
});

it("tells of an invitation and leaves the form as it is, also when it comes while somebody types", async () => {
  open();
  await userEvent.fill(email, "kim@example.org");
  flushSync(() =>
    root.render(
      <SignInScreen reason="none" invitation={{ title: "Ada lädt dich ein", facts: ["Morgenrunde", "Heute 07:30"] }} />,
    ),
  );
  await expect.element(page.getByText("Ada lädt dich ein")).toBeVisible();
  await expect.element(button("Jetzt anmelden")).toBeVisible();
});

it.each([
  {
    mode: "Neues Konto",
    typed: { Name: "Kim", "E-Mail": "kim@example", Passwort: goodPassword },
    says: "Bitte gib eine gültige E-Mail an.",
  },
  {
    mode: "Neues Konto",
    typed: { Name: " K ", "E-Mail": "kim@example.org", Passwort: goodPassword },
    says: "Der Name braucht 2 bis 24 Zeichen.",
  },
  {
    mode: "Neues Konto",
    typed: { Name: "Kim", "E-Mail": "kim@example.org", Passwort: "KIM@example.org" },
    says: /darf nicht die E-Mail sein/,
  },
  { mode: null, typed: { "E-Mail": "kim@example.org" }, says: "Bitte gib dein Passwort ein." },
])("asks for better input before it asks the service: $says", async ({ mode, typed, says }) => {
  open();
  if (mode) await button(mode).click();
  for (const [label, text] of Object.entries(typed)) await page.getByLabelText(label, { exact: true }).fill(text);
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByRole("alert")).toHaveTextContent(says);
  expect(service.asked).toEqual([]);
});

it.each([
  { answer: [204], role: "status", says: "Wenn es ein Konto gibt, kommt gleich eine Mail." },
  { answer: [404, { error: "not_found" }], role: "status", says: "Wenn es ein Konto gibt, kommt gleich eine Mail." },
  { answer: [429, { error: "rate_limited" }], role: "status", says: "Wenn es ein Konto gibt, kommt gleich eine Mail." },
  {
    answer: [200, { mails: false }],
    role: "alert",
    says: "Dieser Server verschickt keine Mails. Wer ihn betreibt, hat den Link für dich, wenn es ein Konto gibt.",
  },
  { answer: "nothing", role: "alert", says: "Keine Verbindung. Bitte prüfe dein Internet." },
] as const)("tells nobody who has an account: $answer", async ({ answer, role, says }) => {
  open({ "POST /konto/v1/password/forgot": answer });
  await button("Passwort vergessen?").click();
  await email.fill("kim@example.org");
  await button("Mail senden").click();
  await expect.element(page.getByRole(role)).toHaveTextContent(says);
});

it("sends a sign-in once, keeps focus on its button, and says why it failed", async () => {
  let reply: (answer: Response) => void = () => {};
  const answer = new Promise<Response>((resolve) => {
    reply = resolve;
  });
  open({ "POST /konto/v1/login": () => answer }, "expired");
  await expect.element(page.getByRole("status")).toHaveTextContent("Bitte melde dich erneut an.");
  await email.fill("kim@example.org");
  await password.fill("falsch");
  await button("Jetzt anmelden").click();
  await expect.element(button("Bitte warten ...")).toHaveFocus();
  await userEvent.keyboard("{Enter}");
  reply(Response.json({ error: "bad_credentials" }, { status: 401 }));
  await expect.element(page.getByRole("alert")).toHaveTextContent("E-Mail oder Passwort stimmt nicht.");
  expect(service.asked).toHaveLength(1);
  await expect.element(button("Jetzt anmelden")).toHaveFocus();

  await button("Neues Konto").click();
  await expect.element(email).toHaveValue("kim@example.org");
  await expect.element(password).toHaveValue("");
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();
});

it.each([
  {
    by: "keys",
    press: async (name: string) => {
      button(name).element().focus();
      await userEvent.keyboard("{Enter}");
    },
  },
  { by: "a mouse", press: (name: string) => button(name).click() },
])("lets whoever uses $by begin with the first field of a new form", async ({ press }) => {
  open();
  for (const [name, label] of [
    ["Neues Konto", "Name"],
    ["Zur Anmeldung", "E-Mail"],
    ["Passwort vergessen?", "E-Mail"],
  ]) {
    await press(name);
    await expect.element(page.getByLabelText(label, { exact: true })).toHaveFocus();
  }
});

it("leads a step back from the other forms to a fresh sign-in, and no further", async () => {
  open();
  for (const [name, send] of [
    ["Neues Konto", "Konto anlegen"],
    ["Passwort vergessen?", "Mail senden"],
  ]) {
    await button(name).click();
    await button(send).click();
    await expect.element(page.getByRole("alert")).toBeVisible();
    expect(runBackHandlers()).toBe(true);
    await expect.element(button("Jetzt anmelden")).toBeVisible();
    await expect.element(email).toHaveFocus();
    await expect.element(page.getByRole("alert")).not.toBeInTheDocument();
  }
  expect(runBackHandlers()).toBe(false);
});

it("keeps a phone's keyboard away until a finger asks for it", async () => {
  open();
  button("Passwort vergessen?")
    .element()
    .dispatchEvent(new PointerEvent("click", { bubbles: true, detail: 1, pointerType: "touch" }));
  await expect.element(button("Mail senden")).toBeVisible();
  await expect.element(email).not.toHaveFocus();
});

it("shows and hides the password, also by arrows", async () => {
  open();
  await password.fill("ab");
  await userEvent.keyboard("{ArrowLeft}{ArrowRight}");
  await expect.element(password).toHaveFocus();
  await userEvent.keyboard("{ArrowRight}{Enter}");
  await expect.element(password).toHaveAttribute("type", "text");
  await expect.element(button("Verbergen")).toHaveAttribute("aria-pressed", "true");
});
