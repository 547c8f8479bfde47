import { useState, type SubmitEvent } from "react";
import { translate } from "../../i18n/translate";
import { accountErrorText } from "../client/errors";
import { isValidPassword } from "../client/inputRules";
import { changeAccountPassword } from "../session/accountSession";
import { useAccount } from "../session/useAccount";
import { FormMessage, type FormNote } from "./FormMessage";
import { PasswordField } from "./PasswordField";
import { passwordFault } from "./signInRules";
import { SubmitButton } from "./SubmitButton";
import { useWork } from "./useWork";

/** `byKey`: the form was opened with a key, so the first field gets the focus at once. */
export function ChangePasswordForm({ byKey }: { byKey: boolean }) {
  const { me } = useAccount();
  const [oldPassword, setOldPassword] = useState("");
  const [newPassword, setNewPassword] = useState("");
  const [message, setMessage] = useState<FormNote | null>(null);
  const { isBusy, run } = useWork();

  async function change(): Promise<FormNote> {
    if (oldPassword === "") return { ok: false, text: translate("Bitte gib dein Passwort ein.") };
    if (!isValidPassword(newPassword, me?.email)) return { ok: false, text: translate(passwordFault) };
    const result = await changeAccountPassword(oldPassword, newPassword);
    if (!result.ok)
      return {
        ok: false,
        text: translate(
          result.error === "bad_credentials" ? "Das bisherige Passwort stimmt nicht." : accountErrorText(result.error),
        ),
      };
    setOldPassword("");
    setNewPassword("");
    return { ok: true, text: translate("Passwort geändert. Andere Geräte sind jetzt abgemeldet.") };
  }

  function submit(event: SubmitEvent): void {
    event.preventDefault();
    void run(async () => setMessage(await change()));
  }

  return (
    <form className="account-form" noValidate onSubmit={submit}>
      {/* Tells password managers whose password this is. */}
      <input type="email" autoComplete="username" value={me?.email ?? ""} readOnly hidden />
      <PasswordField
        id="old-password"
        label={translate("Bisheriges Passwort")}
        value={oldPassword}
        onChange={setOldPassword}
        autoComplete="current-password"
        autoFocus={byKey}
      />
      <PasswordField
        id="new-password"
        label={translate("Neues Passwort")}
        value={newPassword}
        onChange={setNewPassword}
        autoComplete="new-password"
        hint={translate("Mindestens 10 Zeichen.")}
      />
      <FormMessage msg={message} />
      <SubmitButton label={translate("Passwort ändern")} isBusy={isBusy} />
    </form>
  );
}
