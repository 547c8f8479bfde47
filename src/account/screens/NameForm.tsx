import { useState, type SubmitEvent } from "react";
import { translate } from "../../i18n/translate";
import { accountErrorText } from "../client/errors";
import { cleanAccountName, isValidName, maxNameLength } from "../client/inputRules";
import { renameAccount } from "../session/accountSession";
import { OfflineNote } from "./AccountLine";
import { FormMessage, type FormNote } from "./FormMessage";
import { nameFault } from "./signInRules";
import type { Work } from "./useWork";

/** Form for the name that others see. `name` is the account's current one. */
export function NameForm({ name, isOffline, work }: { name: string; isOffline: boolean; work: Work }) {
  const [typed, setTyped] = useState(name);
  const [followed, setFollowed] = useState(name);
  const [message, setMessage] = useState<FormNote | null>(null);
  const wanted = cleanAccountName(typed);
  const isChanged = wanted !== name;
  if (followed !== name) {
    setFollowed(name);
    // Keeps what the rider has typed while the last name was being saved.
    if (!isChanged || wanted === followed) setTyped(name);
  }

  function submit(event: SubmitEvent): void {
    event.preventDefault();
    if (!isValidName(wanted)) return setMessage({ ok: false, text: translate(nameFault) });
    if (!isChanged || isOffline) return;
    void work.run(async () => {
      const result = await renameAccount(wanted);
      setMessage({ ok: result.ok, text: translate(result.ok ? "Name gespeichert." : accountErrorText(result.error)) });
    });
  }

  return (
    <form className="field" noValidate onSubmit={submit}>
      <label htmlFor="account-name">{translate("Dein Name")}</label>
      <div className="name-row">
        <input
          id="account-name"
          type="text"
          value={typed}
          maxLength={maxNameLength}
          autoComplete="nickname"
          aria-describedby="account-name-hint"
          onChange={(event) => {
            setTyped(event.target.value);
            setMessage(null);
          }}
        />
        {isChanged && (
          <button type="submit" className="btn primary" disabled={isOffline} aria-disabled={work.isBusy}>
            {translate("Speichern")}
          </button>
        )}
      </div>
      <span id="account-name-hint">
        {isChanged && isOffline ? (
          <OfflineNote />
        ) : (
          <span className="note">{translate("Andere Fahrer sehen deinen Namen bei gemeinsamen Fahrten.")}</span>
        )}
      </span>
      <FormMessage msg={message} />
    </form>
  );
}
