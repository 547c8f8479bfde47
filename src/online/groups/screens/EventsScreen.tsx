import { useEffect, useEffectEvent, useMemo, useState } from "react";
import { groupServiceUrl } from "../../../core/groupService";
import { NoTrainerBanner } from "../../../devices/NoTrainerBanner";
import { translate } from "../../../i18n/translate";
import { loadWorldSelection, type WorldSelection } from "../../../ride/session/worldSelection";
import { RideView } from "../../../ride/view/RideView";
import { useLandAhead, useRidesReady } from "../../../ride/view/useRidesReady";
import type { SessionParts } from "../../../ride/view/useRideSession";
import { AppBackdrop } from "../../../ui/AppBackdrop";
import { illustrationUrl } from "../../../ui/illustrations";
import { ScreenHero } from "../../../ui/ScreenHero";
import { Section } from "../../../ui/Section";
import { TopBar } from "../../../ui/TopBar";
import { useSettings } from "../../../ui/useSettings";
import { routeEntryById } from "../../../world/routes/catalog";
import { finishToken } from "../client/groupStore";
import { companionCount } from "../event/companionCount";
import type { EventRideInfo } from "../event/eventRide";
import {
  loadEventRegistrations,
  newRegistrationToken,
  onRegisteredElsewhere,
  saveEventRegistrations,
} from "../event/registrations";
import { EventLobbySocket } from "../live/eventLobbySocket";
import { testRidesEnabled, upcomingEvents, type ScheduledEvent } from "../protocol/events";
import { EventCard } from "./EventCard";
import { eventTitle } from "../eventTexts";
import { useScreenNavigation } from "./groupHooks";
import { RideKinds, type GoToRides } from "./RideKinds";
import "./groups.css";

const eventListLimit = 8;
const slotMs = 15_000;

interface Props {
  onExit: () => void;
  go?: GoToRides;
  parts?: SessionParts;
  testRides?: boolean;
}

/** Rides that start at fixed times, for everybody. */
export function EventsScreen({ onExit, go, parts, testRides = testRidesEnabled }: Props) {
  useRidesReady();
  const [ridden, setRidden] = useState<{ sel: WorldSelection; event: EventRideInfo }>();
  const [registrations, setRegistrations] = useState<ReadonlyMap<string, string>>(() =>
    loadEventRegistrations(Date.now(), testRides),
  );
  useEffect(
    () => onRegisteredElsewhere(() => setRegistrations(loadEventRegistrations(Date.now(), testRides))),
    [testRides],
  );
  const { online } = useSettings();
  const address = groupServiceUrl();
  const isOnline = address !== "" && online;
  const { lobby, nowMs, events } = useLobby(isOnline && !ridden ? address : "", registrations, testRides);
  const coming = events.find(({ id }) => registrations.has(id));
  useLandAhead(coming && !ridden ? routeEntryById(coming.routeId) : undefined);
  useScreenNavigation(ridden ? null : "events", ".ev-card button", onExit);

  if (ridden) return <RideView {...ridden} parts={parts} onLeave={() => setRidden(undefined)} />;
  const countsOf = ({ id }: ScheduledEvent) => (lobby?.state === "online" ? lobby.counts.get(id) : undefined);

  const register = ({ id }: ScheduledEvent) => {
    const known = registrations.get(id);
    const token = known ?? newRegistrationToken();
    const next = new Map(registrations);
    if (known === undefined) next.set(id, token);
    else next.delete(id);
    setRegistrations(next);
    saveEventRegistrations(next);
    lobby?.register(id, token, known === undefined);
  };
  const join = (event: ScheduledEvent) => {
    const { id, routeId, laps, kind, startAt, wkg, tplId } = event;
    const token = registrations.get(id);
    setRidden({
      sel: {
        ...loadWorldSelection(),
        routeId,
        laps,
        bots: companionCount(lobby?.state === "online", countsOf(event), token !== undefined),
        ghost: false,
        rings: false,
      },
      event: {
        id,
        title: eventTitle(tplId),
        kind,
        startAt,
        wkg,
        together: false,
        token: token ?? finishToken(startAt),
        offsetMs: lobby?.clock.offsetMs ?? 0,
      },
    });
  };

  let note: string | null = null;
  if (!address) note = translate("Events gibt es hier ohne Mitfahrer. Du fährst mit Begleitern.");
  else if (!online) note = translate("Online fahren ist ausgeschaltet. Du fährst mit Begleitern.");
  else if (lobby?.state === "offline")
    note = translate("Gerade keine Verbindung. Ohne Verbindung fährst du mit Begleitern.");
  return (
    <div className="app groups">
      <AppBackdrop />
      <TopBar title={translate("Ausfahrten")} onBack={onExit} />
      {go && <RideKinds shown="events" go={go} />}
      <main className="gr-main">
        <ScreenHero
          img={illustrationUrl("home/mitfahren")}
          position="50% 55%"
          kicker={translate("Feste Termine")}
          title={translate("Gemeinsam an den Start")}
          sub={translate("Alle starten gleichzeitig, im Ziel gibt es eine Ergebnisliste.")}
        />
        {note && (
          <p className="banner ev-offline" role="status">
            <svg viewBox="0 0 24 24" aria-hidden="true">
              <path d="M4 4l16 16M5 12a10 10 0 013-2M12 8c3 0 5 1.5 7 4M8.5 15.5A5 5 0 0112 14M12 19h.01" />
            </svg>
            <span>{note}</span>
          </p>
        )}
        <NoTrainerBanner />
        <Section id="ev-coming" title={translate("Nächste Termine")}>
          {events.length === 0 ? (
            <div className="card">
              <h4>{translate("Gerade keine Termine")}</h4>
              <p>{translate("Neue Termine erscheinen hier von selbst.")}</p>
            </div>
          ) : (
            <div className="ev-cards">
              {events.map((event, i) => (
                <EventCard
                  key={event.id}
                  event={event}
                  route={routeEntryById(event.routeId)!}
                  nowMs={nowMs}
                  isNext={i === 0}
                  counts={countsOf(event)}
                  isRegistered={registrations.has(event.id)}
                  onRegister={() => register(event)}
                  onJoin={() => join(event)}
                />
              ))}
            </div>
          )}
        </Section>
        <p className="note">
          {translate(
            "Der Wartebereich öffnet 15 Minuten vor dem Start. Einsteigen geht bis 10 Minuten nach dem Start.",
          )}
        </p>
      </main>
    </div>
  );
}

/** The next events by the service's clock, with one connection to their lobby while there is an address. */
function useLobby(address: string, registrations: ReadonlyMap<string, string>, testRides: boolean) {
  const [localMs, setLocal] = useState(() => Date.now());
  const [lobby, setLobby] = useState<EventLobbySocket | null>(null);
  const [, redraw] = useState(0);
  const nowMs = localMs + (lobby?.clock.offsetMs ?? 0);
  const slot = Math.floor(nowMs / slotMs) * slotMs;
  const events = useMemo(
    () => upcomingEvents(slot, eventListLimit, (id) => routeEntryById(id) !== undefined, testRides),
    [slot, testRides],
  );
  const listedIds = useEffectEvent(() => events.map(({ id }) => id));
  const newest = useEffectEvent(() => registrations);
  useEffect(() => {
    const timer = setInterval(() => setLocal(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  useEffect(() => {
    if (!address) return undefined;
    const socket = new EventLobbySocket(
      address,
      () => listedIds(),
      () => newest(),
    );
    const show = () => {
      setLobby(socket);
      redraw((count) => count + 1);
    };
    socket.onChange = show;
    // The lobby is used even before it is connected: whoever withdraws until then is to be heard, too.
    show();
    return () => {
      socket.onChange = () => {};
      socket.close();
      setLobby(null);
    };
  }, [address]);
  return { lobby, nowMs, events };
}
