import { translate } from "../../../i18n/translate";
import { Illustration } from "../../../ui/Illustration";
import { Section } from "../../../ui/Section";
import type { GroupRide } from "../protocol/rides";
import { FriendsCard } from "./FriendsCard";
import { CreateRideHero } from "./GroupOffline";
import { useServerNow } from "./groupHooks";
import { ProfileCard } from "./ProfileCard";
import { RideCard } from "./RideCard";

interface Props {
  rides: readonly GroupRide[];
  isLoading: boolean;
  onOpen: (code: string) => void;
  onView: (view: "create" | "join" | "friend") => void;
  onNote: (text: string) => void;
}

export function GroupListView({ rides, isLoading, onOpen, onView, onNote }: Props) {
  const nowMs = useServerNow();
  return (
    <>
      <CreateRideHero>
        <button type="button" className="btn primary gr-first" onClick={() => onView("create")}>
          {translate("Neue Fahrt")}
        </button>
        <button type="button" className="btn" onClick={() => onView("join")}>
          {translate("Code eingeben")}
        </button>
      </CreateRideHero>
      <Section id="gr-coming" title={translate("Anstehende Fahrten")}>
        {rides.length > 0 ? (
          <div className="gr-rides">
            {rides.map((ride) => (
              <RideCard key={ride.code} ride={ride} nowMs={nowMs} onOpen={() => onOpen(ride.code)} />
            ))}
          </div>
        ) : (
          <NoRides isLoading={isLoading} />
        )}
      </Section>
      <div className="gr-people">
        <ProfileCard onNote={onNote} />
        <FriendsCard onAdd={() => onView("friend")} />
      </div>
      <section className="card" aria-label={translate("Was wird gespeichert?")}>
        <details>
          <summary>{translate("Was wird gespeichert?")}</summary>
          <p>
            {translate(
              "Auf dem Server: dein Anzeigename, eine Prüfsumme deines zufälligen Gerätecodes, dein Freundescode und die Fahrten mit Teilnehmern und Schnellnachrichten. Kein Konto, keine E-Mail, kein Telefonbuch. Fahrten werden 30 Tage nach dem Start gelöscht, ungenutzte Profile nach 180 Tagen. Deine Freundesliste bleibt nur auf diesem Gerät.",
            )}
          </p>
        </details>
      </section>
    </>
  );
}

/** Card in place of an empty list. It keeps its size when the answer comes, so that nothing below it moves. */
const NoRides = ({ isLoading }: { isLoading: boolean }) => (
  <div className="card gr-empty" aria-busy={isLoading}>
    <Illustration name="gruppen/leer" alt="" />
    <div>
      <h4>{isLoading ? <span role="status">{translate("Lade ...")}</span> : translate("Noch keine Fahrten")}</h4>
      <p>{translate("Lege oben eine Fahrt an oder lass dich mit einem Code einladen.")}</p>
    </div>
  </div>
);
