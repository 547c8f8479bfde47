import { currentLanguage, type TextKey } from "../../i18n/translate";
import { accountErrorText } from "../client/errors";
import { cleanAccountName, isValidEmail, isValidName, isValidPassword, normEmail } from "../client/inputRules";
import { registerAccount, signIn } from "../session/accountSession";
import { accountClient } from "../session/programClient";

export type SignInMode = "login" | "register" | "forgot";
export interface SignInInput {
  email: string;
  password: string;
  name: string;
}
/** Message below the form's fields. The text is in German, ready for `translate`. */
export interface SignInAnswer {
  ok: boolean;
  text: TextKey;
}

export const nameFault = "Der Name braucht 2 bis 24 Zeichen.";
export const passwordFault = "Das Passwort braucht mindestens 10 Zeichen und darf nicht die E-Mail sein.";

/** Checks the input before the service is asked; null when nothing is wrong. */
export function inputFault(mode: SignInMode, { email, password, name }: SignInInput): TextKey | null {
  if (!isValidEmail(email)) return "Bitte gib eine gültige E-Mail an.";
  if (mode === "register" && !isValidName(name)) return nameFault;
  if (mode === "register" && !isValidPassword(password, email)) return passwordFault;
  if (mode === "login" && password === "") return "Bitte gib dein Passwort ein.";
  return null;
}

/** Sends the form; null when the rider is signed in. */
export async function sendSignIn(mode: SignInMode, input: SignInInput): Promise<SignInAnswer | null> {
  const { password } = input;
  const email = normEmail(input.email);
  if (mode === "forgot") {
    const result = await accountClient.forgotPassword(email);
    if (!result.ok && result.error === "offline") return { ok: false, text: accountErrorText("offline") };
    // Whoever asks must not learn whether there is such an account.
    return result.ok && result.data
      ? {
          ok: false,
          text: "Dieser Server verschickt keine Mails. Wer ihn betreibt, hat den Link für dich, wenn es ein Konto gibt.",
        }
      : { ok: true, text: "Wenn es ein Konto gibt, kommt gleich eine Mail." };
  }
  const error = await (mode === "register"
    ? registerAccount(email, password, cleanAccountName(input.name), currentLanguage())
    : signIn(email, password));
  return error && { ok: false, text: accountErrorText(error) };
}
