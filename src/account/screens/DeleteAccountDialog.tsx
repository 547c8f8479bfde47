import { useState, type SubmitEvent } from "react";
import { translate } from "../../i18n/translate";
import { Dialog } from "../../ui/Dialog";
import { accountErrorText } from "../client/errors";
import { deleteAccountAndData } from "../session/accountSession";
import { FormMessage, type FormNote } from "./FormMessage";
import { PasswordField } from "./PasswordField";
import { SubmitButton } from "./SubmitButton";
import { useWork } from "./useWork";

export function DeleteAccountDialog({ onCancel }: { onCancel: () => void }) {
  const [password, setPassword] = useState("");
  const [message, setMessage] = useState<FormNote | null>(null);
  const { isBusy, run } = useWork();

  async function remove(): Promise<FormNote | null> {
    if (password === "") return { ok: false, text: translate("Bitte gib dein Passwort ein.") };
    // The page loads anew after a success.
    const error = await deleteAccountAndData(password);
    return (
      error && {
        ok: false,
        text: translate(error === "bad_credentials" ? "Das Passwort stimmt nicht." : accountErrorText(error)),
      }
    );
  }

  function submit(event: SubmitEvent): void {
    event.preventDefault();
    void run(async () => setMessage(await remove()));
  }

  return (
    <Dialog title={translate("Konto löschen?")} onClose={onCancel} onSubmit={submit}>
      <p className="account-danger">
        {translate(
          "Das ist endgültig. Gelöscht werden dein Konto mit allen Erfolgen, Einstellungen und der Strava-Verknüpfung sowie die Fahrten dieses Kontos auf diesem Gerät.",
        )}
      </p>
      <PasswordField
        id="delete-account-password"
        label={translate("Passwort zur Bestätigung")}
        value={password}
        onChange={setPassword}
        autoComplete="current-password"
      />
      <FormMessage msg={message} />
      <div className="row">
        <button type="button" className="btn" data-autofocus="" onClick={onCancel}>
          {translate("Abbrechen")}
        </button>
        <SubmitButton label={translate("Endgültig löschen")} isBusy={isBusy} style="danger" />
      </div>
    </Dialog>
  );
}
