import type { PropsWithChildren } from "react";
import { translate } from "../../../i18n/translate";
import { Illustration } from "../../../ui/Illustration";
import { illustrationUrl } from "../../../ui/illustrations";
import { ScreenHero } from "../../../ui/ScreenHero";

export function CreateRideHero({ children }: PropsWithChildren) {
  return (
    <ScreenHero
      img={illustrationUrl("home/gruppenfahrten")}
      position="50% 62%"
      kicker={translate("Mit Freunden")}
      title={translate("Fahrt verabreden")}
      sub={translate("Lege Strecke und Startzeit fest. Alle starten gemeinsam auf derselben Strecke.")}
    >
      {children}
    </ScreenHero>
  );
}

/** Card for riders without a connection. Without `onRetry` there is no service to try again. */
export function GroupOfflineCard({ onRetry }: { onRetry?: () => void }) {
  return (
    <section className="card gr-offline">
      <Illustration name="hinweise/offline" alt="" />
      <div>
        <h2>{translate(onRetry ? "Gerade keine Verbindung" : "Gruppenfahrten brauchen Internet")}</h2>
        <p>{translate("Ohne Verbindung fährst du wie gewohnt allein oder mit Begleitern.")}</p>
        {onRetry && (
          <>
            <button type="button" className="btn primary gr-first" onClick={onRetry}>
              {translate("Erneut versuchen")}
            </button>
            <p className="note">{translate("Kommt die Verbindung zurück, geht es von selbst weiter.")}</p>
          </>
        )}
      </div>
    </section>
  );
}
