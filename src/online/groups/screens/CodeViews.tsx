import { useEffect, useEffectEvent, useRef, useState, type SubmitEvent } from "react";
import { translate, translateFormat, type TextKey } from "../../../i18n/translate";
import { fetchFriend, type Friend } from "../client/groupCalls";
import { addFriend, groupStore } from "../client/groupStore";
import { normaliseInviteCode } from "../protocol/rides";
import { groupErrorText } from "./groupTexts";

const longestTyped = 9;

interface FormProps {
  hint: TextKey;
  label: TextKey;
  action: TextKey;
  known?: string;
  isBusy?: boolean;
  onCode: (code: string) => void;
}

function CodeForm({ hint, label, action, known = "", isBusy, onCode }: FormProps) {
  const [typed, setTyped] = useState(known);
  const code = normaliseInviteCode(typed);
  const submit = (event: SubmitEvent) => {
    event.preventDefault();
    if (code && !isBusy) onCode(code);
  };
  return (
    <form className="card" onSubmit={submit}>
      <p>{translate(hint)}</p>
      <div className="field">
        <label htmlFor="gr-typed">{translate(label)}</label>
        <input
          id="gr-typed"
          className="gr-first gr-typed"
          type="text"
          value={typed}
          maxLength={longestTyped}
          autoCapitalize="characters"
          autoComplete="off"
          spellCheck={false}
          aria-describedby="gr-typed-hint"
          onChange={({ target }) => setTyped(target.value)}
        />
        <p className="note" id="gr-typed-hint">
          {translate("Ein Code hat 6 Zeichen.")}
        </p>
      </div>
      <button type="submit" className="btn primary" disabled={!code || isBusy}>
        {translate(action)}
      </button>
    </form>
  );
}

export const JoinByCodeView = ({ onOpen }: { onOpen: (code: string) => void }) => (
  <CodeForm
    hint="Gib den Code der Fahrt ein, den du bekommen hast."
    label="Code der Fahrt"
    action="Öffnen"
    onCode={onOpen}
  />
);

/** Finds a friend by code and adds them. `code` is known when an invitation has led here. */
export function AddFriendView({
  code,
  onNote,
  onDone,
}: {
  code?: string;
  onNote: (text: string) => void;
  onDone: () => void;
}) {
  const [isBusy, setBusy] = useState(false);
  const [found, setFound] = useState<Friend>();
  const lookedUp = useRef<string>(null);

  const lookUp = async (wanted: string) => {
    if (wanted === groupStore().code) return onNote(translate("Das ist dein eigener Code"));
    setBusy(true);
    const reply = await fetchFriend(wanted);
    setBusy(false);
    if (reply.ok) setFound(reply.value);
    else onNote(reply.error === "gone" ? translate("Code nicht gefunden") : groupErrorText(reply.error));
  };
  const lookUpLink = useEffectEvent((wanted: string) => void lookUp(wanted));
  useEffect(() => {
    if (!code || lookedUp.current === code) return;
    lookedUp.current = code;
    lookUpLink(code);
  }, [code]);

  if (!found) {
    return (
      <CodeForm
        hint="Gib den Freundescode ein. Dein Freund findet ihn unter Gruppenfahrten, Dein Profil."
        label="Freundescode"
        action="Suchen"
        known={code}
        isBusy={isBusy}
        onCode={(wanted) => void lookUp(wanted)}
      />
    );
  }
  const add = () => {
    if (addFriend(found)) onNote(translateFormat("{name} hinzugefügt", { name: found.name }));
    onDone();
  };
  return (
    <section className="card">
      <h2 className="gr-name">{translateFormat("{name} als Freund hinzufügen?", { name: found.name })}</h2>
      <p>{translate("Du siehst dann die Fahrten, die dein Freund anlegt.")}</p>
      <div className="actions">
        <button type="button" className="btn primary" autoFocus onClick={add}>
          {translate("Hinzufügen")}
        </button>
        <button type="button" className="btn" onClick={onDone}>
          {translate("Abbrechen")}
        </button>
      </div>
    </section>
  );
}
