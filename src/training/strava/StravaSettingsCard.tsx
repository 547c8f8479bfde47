import { useContext, useEffect, useRef } from "react";
import { translate, type TextKey } from "../../i18n/translate";
import { isLinked, type StravaAuthError } from "./records";
import { StravaBadge } from "./StravaBadge";
import { StravaConnectButton } from "./StravaConnectButton";
import { StravaLinkRows } from "./StravaLinkRows";
import { StravaContext, useStrava } from "./useStrava";
import "./strava.css";

function authErrorText(error: StravaAuthError): TextKey {
  if (error === "denied") return "Verbinden abgebrochen.";
  return error === "scope"
    ? "Bitte erlaube das Hochladen von Aktivitäten."
    : "Verbinden hat nicht geklappt. Bitte noch einmal versuchen.";
}

/** Links the rider's account with Strava, and shows the state of that link. */
export function StravaSettingsCard() {
  const strava = useContext(StravaContext);
  const state = useStrava();
  const { account, authError, connecting, notice, returnSeq, server } = state;
  const card = useRef<HTMLElement>(null);
  const isShown = useRef(false);

  useEffect(() => {
    if (strava.isAvailable && strava.store.state.server !== "ok") void strava.checkServer();
    isShown.current = true;
    return () => {
      isShown.current = false;
      // React's strict mode removes the card and brings it back at once, which must not clear the message of success.
      queueMicrotask(() => {
        if (!isShown.current) strava.clearNotice();
      });
    };
  }, [strava]);
  useEffect(() => {
    if (!strava.takeReturnFlag()) return;
    card.current?.focus({ preventScroll: true });
    card.current?.scrollIntoView({ block: "start" });
  }, [strava, returnSeq]);

  const isMissing = !strava.isAvailable || (!account && server === "off");
  return (
    <section className="card strava" ref={card} tabIndex={-1} aria-label="Strava">
      <div className="row">
        <h2>Strava</h2>
        {isMissing && (
          <span className="pill">
            <span className="dot" />
            {translate("Bald verfügbar")}
          </span>
        )}
      </div>
      {connecting && <p role="status">{translate("Verbinde mit Strava ...")}</p>}
      {notice === "connected" && isLinked(state) && (
        <p role="status" className="strava-good">
          {translate("Mit Strava verbunden.")}
        </p>
      )}

      {isMissing ? (
        <p>
          {translate(
            "Das automatische Hochladen kommt bald. Bis dahin kannst du jede Fahrt im Verlauf als Datei für Strava speichern.",
          )}
        </p>
      ) : account ? (
        <StravaLinkRows account={account} jobs={state.jobs} />
      ) : connecting ? null : server === "checking" ? (
        <p>{translate("Prüfe ...")}</p>
      ) : (
        <>
          <p>
            {translate(
              "Einmal verbinden, danach landet jede gespeicherte Fahrt automatisch bei Strava. Trennen geht jederzeit.",
            )}
          </p>
          <StravaConnectButton />
        </>
      )}

      {authError && !isLinked(state) && (
        <p role="status" className="strava-bad">
          {translate(authErrorText(authError))}
        </p>
      )}
      {!isMissing && (
        <div className="strava-foot">
          <p className="note">
            {translate(
              "Übertragen werden nur deine Fahrten mit Leistung, Puls, Trittfrequenz und Strecke, dazu Titel und Beschreibung.",
            )}
          </p>
          <StravaBadge />
        </div>
      )}
    </section>
  );
}
