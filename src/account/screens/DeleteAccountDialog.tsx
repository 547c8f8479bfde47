import { useEffect, useRef, useState, type FormEvent } from "react";
import { translate } from "../../i18n/translate";
import { focusWithLastMode } from "../../ui/navigation/focus";
import { accountErrorText } from "../client/errors";
import { deleteAccountAndData } from "../session/accountSession";
import { FormMessage, type FormNote } from "./FormMessage";
import { PasswordField } from "./PasswordField";
import { SubmitButton } from "./SubmitButton";
import { useBackToClose } from "../../ui/useBackToClose";
import { useWork } from "./useWork";

export function DeleteAccountDialog({ onCancel }: { onCancel: () => void }) {
  const [password, setPassword] = useState("");
  const [message, setMessage] = useState<FormNote | null>(null);
  const { isBusy, run } = useWork();
  const cancel = useRef<HTMLButtonElement>(null);
  useBackToClose(onCancel);
  useEffect(() => { if (cancel.current) focusWithLastMode(cancel.current); }, []);

  async function remove(): Promise<FormNote | null> {
    if (password === "") return { ok: false, text: translate("Bitte gib dein Passwort ein.") };
    // The page loads anew after a success.
    const error = await deleteAccountAndData(password);
    return error && { ok: false, text: translate(error === "bad_credentials" ? "Das Passwort stimmt nicht." : accountErrorText(error)) };
  }

  function submit(event: FormEvent): void {
    event.preventDefault();
    void run(async () => setMessage(await remove()));
  }

  return (
    <div className="dialog-bg" role="dialog" aria-modal="true" aria-labelledby="delete-account-title" data-nav-trap="">
      <form className="dialog" noValidate onSubmit={submit}>
        <h2 id="delete-account-title">{translate("Konto löschen?")}</h2>
        <p className="account-danger">{translate("Das ist endgültig. Gelöscht werden dein Konto mit allen Erfolgen, Einstellungen und der Strava-Verknüpfung sowie die Fahrten dieses Kontos auf diesem Gerät.")}</p>
        <PasswordField id="delete-account-password" label={translate("Passwort zur Bestätigung")} value={password} onChange={setPassword} autoComplete="current-password" />
        <FormMessage msg={message} />
        <div className="row">
          <button ref={cancel} type="button" className="btn" data-autofocus="" onClick={onCancel}>{translate("Abbrechen")}</button>
          <SubmitButton label={translate("Endgültig löschen")} isBusy={isBusy} style="danger" />
        </div>
      </form>
    </div>
  );
}
