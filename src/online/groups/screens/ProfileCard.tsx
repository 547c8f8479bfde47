import { useState } from "react";
import { accountErrorText } from "../../../account/client/errors";
import { cleanAccountName, isValidName } from "../../../account/client/inputRules";
import { renameAccount } from "../../../account/session/accountSession";
import { translate, translateFormat } from "../../../i18n/translate";
import { Illustration } from "../../../ui/Illustration";
import { useSettings } from "../../../ui/useSettings";
import { updateGroupStore } from "../client/groupStore";
import { friendShareUrl, shareLink, shareResultText } from "../links";
import { notificationsSupported, requestNotifyPermission } from "../reminders";
import { useGroupStore } from "./groupHooks";

const longestName = 20;
const unknownCode = "••••••";

/** What friends see and need to find the rider. */
export function ProfileCard({ onNote }: { onNote: (text: string) => void }) {
  const { riderFigure } = useSettings();
  const { code, notify } = useGroupStore();
  const isWoman = riderFigure === "w";

  const share = async () =>
    onNote(
      shareResultText(
        await shareLink(
          "Tarnwell",
          translateFormat("Füge mich in Tarnwell als Freund hinzu: {code}", { code }),
          friendShareUrl(code!),
        ),
      ),
    );
  const toggleNotify = async () => {
    if (notify) return updateGroupStore({ notify: false });
    const isAllowed = await requestNotifyPermission();
    updateGroupStore({ notify: isAllowed });
    if (!isAllowed) onNote(translate("Mitteilungen sind im System ausgeschaltet"));
  };

  return (
    <section className="card gr-profile" aria-labelledby="gr-profile">
      <div className="gr-card-head">
        <h3 id="gr-profile">{translate("Dein Profil")}</h3>
        <Illustration
          name={isWoman ? "profil/frau" : "profil/mann"}
          alt={translate(isWoman ? "Radfahrerin mit Helm" : "Radfahrer mit Helm")}
        />
      </div>
      <NameField onNote={onNote} />
      <div className="row">
        <span className="gr-code">
          <span className="note">{translate("Dein Freundescode")}</span>
          <strong>{code ?? unknownCode}</strong>
        </span>
        <button type="button" className="btn" disabled={code === null} onClick={() => void share()}>
          {translate("Code teilen")}
        </button>
      </div>
      {notificationsSupported() && (
        <div className="row">
          <span>{translate("Erinnerung 10 Minuten vor dem Start")}</span>
          <button type="button" className="btn" aria-pressed={notify} onClick={() => void toggleNotify()}>
            {translate(notify ? "Erinnerung an" : "Erinnerung aus")}
          </button>
        </div>
      )}
    </section>
  );
}

/**
 * Name to save when the rider leaves the field. One from the registration may be longer than the field allows: it stays
 * whole unless it was changed.
 */
export const nameAfter = (typed: string, before: string): string =>
  typed === before ? before : cleanAccountName(typed.slice(0, longestName));

function NameField({ onNote }: { onNote: (text: string) => void }) {
  const { riderName } = useSettings();
  const [typed, setTyped] = useState(riderName);
  const [followed, setFollowed] = useState(riderName);
  if (followed !== riderName) {
    setFollowed(riderName);
    setTyped(riderName);
  }

  const rename = async () => {
    const name = nameAfter(typed, riderName);
    if (name === riderName) return;
    if (!isValidName(name)) return setTyped(riderName);
    const result = await renameAccount(name);
    if (result.ok) return;
    setTyped(riderName);
    onNote(translate(accountErrorText(result.error)));
  };

  return (
    <div className="field">
      <label htmlFor="gr-name">{translate("Anzeigename")}</label>
      <input
        id="gr-name"
        type="text"
        value={typed}
        maxLength={longestName}
        placeholder={translate("Fahrer")}
        autoComplete="nickname"
        onChange={({ target }) => setTyped(target.value)}
        onBlur={() => void rename()}
        onKeyDown={({ key, currentTarget }) => {
          if (key === "Enter") currentTarget.blur();
        }}
      />
    </div>
  );
}
