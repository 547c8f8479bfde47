import { useLayoutEffect, useRef, useState, type MouseEvent, type SubmitEvent } from "react";
import { translate, type TextKey } from "../../i18n/translate";
import { useBackToClose } from "../../ui/useBackToClose";
import { maxEmailLength, maxNameLength } from "../client/inputRules";
import { FormMessage } from "./FormMessage";
import { PasswordField } from "./PasswordField";
import { inputFault, sendSignIn, type SignInAnswer, type SignInMode } from "./signInRules";
import { SiteLink } from "./siteLinks";
import { SubmitButton } from "./SubmitButton";
import { useWork } from "./useWork";

const submitTexts: Record<SignInMode, TextKey> = {
  login: "Jetzt anmelden",
  register: "Konto anlegen",
  forgot: "Mail senden",
};

export function SignInForm({ mode, onMode }: { mode: SignInMode; onMode: (mode: SignInMode) => void }) {
  const [email, setEmail] = useState("");
  const [password, setPassword] = useState("");
  const [name, setName] = useState("");
  const [answer, setAnswer] = useState<SignInAnswer | null>(null);
  const { isBusy, run } = useWork();
  const isNew = mode === "register";
  const form = useRef<HTMLFormElement>(null);
  const byFinger = useRef(true);
  // Focuses the first field of the new mode: the button that was pressed comes after the fields, or is gone. After a
  // touch, nothing gets the focus, because a phone's keyboard would cover the rest.
  useLayoutEffect(() => {
    if (!byFinger.current) form.current?.querySelector("input")?.focus();
    byFinger.current = true;
  }, [mode]);

  useBackToClose(mode === "login" ? undefined : () => switchTo("login"));

  function switchTo(next: SignInMode, press?: MouseEvent): void {
    // A key press has no `detail`. Where a browser doesn't tell the kind of pointer, it counts as a finger.
    byFinger.current = !!press?.detail && (press.nativeEvent as PointerEvent).pointerType !== "mouse";
    onMode(next);
    setAnswer(null);
    setPassword("");
  }

  function submit(event: SubmitEvent): void {
    event.preventDefault();
    void run(async () => {
      setAnswer(null);
      const input = { email, password, name };
      const fault = inputFault(mode, input);
      setAnswer(fault ? { ok: false, text: fault } : await sendSignIn(mode, input));
    });
  }

  return (
    <>
      <form ref={form} noValidate onSubmit={submit}>
        {isNew && (
          <div className="field">
            <label htmlFor="sign-in-name">{translate("Name")}</label>
            <input
              id="sign-in-name"
              type="text"
              value={name}
              maxLength={maxNameLength}
              autoComplete="nickname"
              aria-describedby="sign-in-name-hint"
              onChange={(event) => setName(event.target.value)}
            />
            <p className="note" id="sign-in-name-hint">
              {translate("Sehen andere bei gemeinsamen Fahrten.")}
            </p>
          </div>
        )}
        <div className="field">
          <label htmlFor="sign-in-email">{translate("E-Mail")}</label>
          <input
            id="sign-in-email"
            type="email"
            inputMode="email"
            value={email}
            maxLength={maxEmailLength}
            autoComplete="email"
            data-autofocus=""
            onChange={(event) => setEmail(event.target.value)}
          />
        </div>
        {mode !== "forgot" && (
          <PasswordField
            id="sign-in-password"
            label={translate("Passwort")}
            value={password}
            onChange={setPassword}
            autoComplete={isNew ? "new-password" : "current-password"}
            hint={isNew ? translate("Mindestens 10 Zeichen.") : undefined}
          />
        )}
        {mode === "login" && (
          <button type="button" className="btn ghost forgot" onClick={(event) => switchTo("forgot", event)}>
            {translate("Passwort vergessen?")}
          </button>
        )}
        <FormMessage msg={answer && { ok: answer.ok, text: translate(answer.text) }} />
        {isNew && (
          <p className="note">
            {translate("Mit dem Anlegen des Kontos gelten die")} <SiteLink to="Nutzungsbedingungen" />.
          </p>
        )}
        <SubmitButton label={translate(submitTexts[mode])} isBusy={isBusy} />
      </form>
      <div className="row mode-switch">
        <span>{translate(mode === "login" ? "Noch kein Konto?" : "Schon ein Konto?")}</span>
        <button
          type="button"
          className="btn"
          onClick={(event) => switchTo(mode === "login" ? "register" : "login", event)}
        >
          {translate(mode === "login" ? "Neues Konto" : "Zur Anmeldung")}
        </button>
      </div>
    </>
  );
}
