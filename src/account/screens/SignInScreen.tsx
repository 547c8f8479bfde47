import { useEffect, useState } from "react";
import { translate, type TextKey } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import { Photo } from "../../ui/Photo";
import type { SignInReason } from "../session/accountState";
import { accountPlatform } from "../session/programClient";
import { SignInForm } from "./SignInForm";
import { SignInPicture } from "./SignInPicture";
import type { SignInMode } from "./signInRules";
import { SiteLink } from "./siteLinks";
import "./signIn.css";

const titles: Record<SignInMode, TextKey> = {
  login: "Willkommen bei Tarnwell",
  register: "Konto anlegen",
  forgot: "Passwort vergessen",
};
const reasonTexts: Record<SignInReason, TextKey | null> = {
  none: null,
  expired: "Bitte melde dich erneut an.",
  offline: "Ohne Internet geht es bis zu 7 Tage. Bitte verbinde dich und melde dich an.",
};
/** Fragment with which the website's pages open the registration. */
const registerFragment = "#registrieren";

interface Props {
  reason: SignInReason;
  /** Invitation whose link has brought the rider here. */
  invitation?: { title: string; facts: readonly string[]; picture?: string } | null;
}

export function SignInScreen({ reason, invitation }: Props) {
  const [mode, setMode] = useState<SignInMode>(() => (location.hash === registerFragment ? "register" : "login"));
  useEffect(() => {
    // Without the fragment, a reload begins with the sign-in.
    if (location.hash === registerFragment)
      history.replaceState(history.state, "", location.pathname + location.search);
  }, []);
  const reasonText = mode === "login" && reasonTexts[reason];

  return (
    <div className="app sign-in">
      <AppBackdrop />
      <SignInPicture />
      <main className="sign-in-card">
        {invitation && (
          <div className="invitation" role="status">
            {invitation.picture && <Photo src={invitation.picture} sizes="6rem" />}
            <div>
              <b>{invitation.title}</b>
              <p>
                {invitation.facts.map((fact) => (
                  <span key={fact}>{fact}</span>
                ))}
              </p>
            </div>
          </div>
        )}
        <h1>{translate(titles[mode])}</h1>
        <p className="lead">
          {translate(
            mode === "forgot"
              ? "Gib deine E-Mail ein. Wir schicken dir einen Link zum Zurücksetzen."
              : "Mit deinem Konto fährst du mit Freunden und hast Erfolge und Einstellungen auf allen Geräten.",
          )}
        </p>
        {reasonText && (
          <p className="form-message warn" role="status">
            {translate(reasonText)}
          </p>
        )}
        <SignInForm mode={mode} onMode={setMode} />
        <p className="note legal">
          {accountPlatform() === "web" && <a href="/">{translate("Startseite")}</a>}
          <SiteLink to="Datenschutz" />
          <SiteLink to="Impressum" />
          <SiteLink to="Nutzungsbedingungen" />
        </p>
      </main>
    </div>
  );
}
