import { AccountClient, noVault } from "../../src/account/client/accountClient";
import {
  cleanAccountName,
  isValidEmail,
  isValidName,
  isValidPassword,
  normEmail,
} from "../../src/account/client/inputRules";
import { readLastOnline, writeLastOnline } from "../../src/account/client/lastOnline";
import { accountBaseUrl } from "../../src/account/client/serviceAddress";
import { pageStore } from "../../src/core/storage";
import { closeMenu } from "./header";
import { registerErrorText, type PageLanguage } from "./registerErrorText";

const texts = {
  de: {
    name: "Der Name braucht 2 bis 24 Zeichen.",
    email: "Bitte gib eine gültige E-Mail an.",
    password: "Das Passwort braucht mindestens 10 Zeichen und darf nicht die E-Mail sein.",
    show: "Zeigen",
    hide: "Verbergen",
    create: "Konto erstellen",
    wait: "Einen Moment ...",
    go: "Los geht's",
  },
  en: {
    name: "Your name needs 2 to 24 characters.",
    email: "Please enter a valid email.",
    password: "Your password needs at least 10 characters and must not be your email.",
    show: "Show",
    hide: "Hide",
    create: "Create account",
    wait: "One moment ...",
    go: "Let's go",
  },
} as const;

const fieldNames = ["name", "email", "password"] as const;
type FieldName = (typeof fieldNames)[number];

/** Registers riders without leaving the page. Where that can't be, the links lead to the program's own registration. */
export function installAccountDialog(): void {
  const dialog = document.getElementById("konto");
  const form = document.getElementById("konto-form");
  if (!(form instanceof HTMLFormElement) || !dialog || !("showModal" in dialog)) return;
  const page = dialog as HTMLDialogElement;
  const language: PageLanguage = document.documentElement.lang === "en" ? "en" : "de";
  const says = texts[language];
  const field = (name: FieldName) => form.elements.namedItem(name) as HTMLInputElement;
  const button = document.getElementById("konto-los") as HTMLButtonElement;
  const error = document.getElementById("konto-fehler")!;

  const showError = (text = "", name?: FieldName) => {
    error.textContent = text;
    error.hidden = !text;
    for (const each of fieldNames) field(each).toggleAttribute("aria-invalid", false);
    if (!name) return;
    field(name).setAttribute("aria-invalid", "true");
    field(name).focus();
  };

  const offerToCreate = () => {
    button.disabled = false;
    button.textContent = says.create;
  };
  const startOver = () => {
    form.reset();
    offerToCreate();
    page.close();
  };

  for (const link of document.querySelectorAll<HTMLElement>("[data-konto]")) {
    link.addEventListener("click", (event) => {
      if (event.ctrlKey || event.metaKey || event.shiftKey) return;
      event.preventDefault();
      closeMenu();
      if (readLastOnline(pageStore)) {
        // Riders who already have an account want to ride, not to register.
        location.assign("/app/");
        return;
      }
      showError();
      document.documentElement.classList.add("dialog-offen");
      page.showModal();
      field("name").focus();
    });
  }
  page.addEventListener("close", () => document.documentElement.classList.remove("dialog-offen"));
  // Selecting text beyond the dialog's edge also ends with a click outside.
  let isPressedOutside = false;
  page.addEventListener("pointerdown", ({ target }) => {
    isPressedOutside = target === page;
  });
  page.addEventListener("click", ({ target }) => {
    if (target === page ? isPressedOutside : (target as Element).closest("[data-zu]")) page.close();
  });

  const toggle = document.getElementById("pw-zeigen");
  toggle?.addEventListener("click", () => {
    const isShown = field("password").type === "password";
    field("password").type = isShown ? "text" : "password";
    toggle.textContent = isShown ? says.hide : says.show;
    toggle.setAttribute("aria-pressed", String(isShown));
  });

  const client = new AccountClient({
    base: accountBaseUrl("web"),
    client: "web",
    fetch: (...request) => fetch(...request),
    vault: noVault,
  });
  form.addEventListener("submit", (event) => {
    event.preventDefault();
    if (!button.disabled) void register();
  });

  async function register(): Promise<void> {
    const [name, email, password] = fieldNames.map((each) => field(each).value);
    const isRight = { name: isValidName(name), email: isValidEmail(email), password: isValidPassword(password, email) };
    const wrong = fieldNames.find((each) => !isRight[each]);
    if (wrong) {
      showError(says[wrong], wrong);
      return;
    }
    showError();
    button.disabled = true;
    button.textContent = says.wait;
    const result = await client.register(normEmail(email), password, cleanAccountName(name), language);
    if (result.ok) {
      button.textContent = says.go;
      // The program then knows at once whom it is to welcome.
      writeLastOnline(pageStore, { me: result.data, onlineAt: client.now() });
      // Browsers may show riders who go back the page as they left it.
      addEventListener("pageshow", startOver, { once: true });
      location.assign("/app/");
      return;
    }
    offerToCreate();
    showError(
      registerErrorText(result.error, language),
      result.error === "email_taken" ? "email" : result.error === "weak_password" ? "password" : undefined,
    );
  }
}
