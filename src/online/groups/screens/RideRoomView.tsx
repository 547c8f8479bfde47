import { useEffect, useEffectEvent, useRef, useState, type ReactNode } from "react";
import { NoTrainerBanner } from "../../../devices/NoTrainerBanner";
import { translate, translateFormat } from "../../../i18n/translate";
import { Illustration } from "../../../ui/Illustration";
import { illustrationUrl } from "../../../ui/illustrations";
import { ScreenHero } from "../../../ui/ScreenHero";
import { useSettings } from "../../../ui/useSettings";
import { routeEntryById } from "../../../world/routes/catalog";
import { rideAscent, rideKm } from "../../../world/routes/routeFigures";
import {
  cancelRide,
  fetchRide,
  joinRide,
  leaveRide,
  sendRideChat,
  type GroupError,
  type GroupResult,
} from "../client/groupCalls";
import { forgetRide, groupStore, rememberRide } from "../client/groupStore";
import { rideShareUrl, shareLink, shareResultText } from "../links";
import { rideCancellable, rideJoinable, ridePhase, type GroupRide } from "../protocol/rides";
import { chatPhrase, chatPhrases, fixedWhenLabel, rideTitle, timeLabel, whenLabel } from "../rideTexts";
import { LetterBadge } from "./FriendsCard";
import { useRiderName, useServerNow } from "./groupHooks";
import { countdownText, countdownUnit, groupErrorText, rideStatusText } from "./groupTexts";
import { JoinedPill, organiserText, PacePill, routeName } from "./RideCard";

interface Props {
  code: string;
  onList: () => void;
  onNote: (text: string) => void;
  onStart: (ride: GroupRide) => void;
}

const nearMs = 2 * 3_600_000;
const nearPollMs = 5000;
const farPollMs = 30_000;
const shownLines = 20;

/** One planned ride: who comes, what they say, and the way to the start. */
export function RideRoomView({ code, onList, onNote, onStart }: Props) {
  const [ride, setRide] = useState<GroupRide>();
  const [error, setError] = useState<GroupError>();
  const [isBusy, setBusy] = useState(false);
  const [isCopied, setCopied] = useState(false);
  const acts = useRef(0);
  const name = useRiderName();
  const nowMs = useServerNow();

  const fail = (reason: GroupError): void => {
    setError(reason);
    if (reason !== "gone") return;
    // Somebody has cancelled the ride: nobody should go on waiting for its start.
    setRide(undefined);
    forgetRide(code);
  };
  const load = useEffectEvent(async () => {
    const before = acts.current;
    const reply = await fetchRide(code, groupStore().key);
    // What the rider has done meanwhile is newer than this answer. Otherwise, whoever has left would still be reminded
    // of the start.
    if (acts.current !== before) return nearPollMs;
    const shown = ride;
    if (reply.ok) {
      setRide(reply.value);
      setError(undefined);
      if (reply.value.joined) rememberRide(reply.value);
    } else {
      fail(reply.error);
      // Stops asking: more requests would count as guessing codes, for everybody in the same network.
      if (reply.error === "gone") return null;
    }
    return shown && Math.abs(shown.start - Date.now()) < nearMs ? nearPollMs : farPollMs;
  });
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isOpen = true;
    const poll = async () => {
      const waitMs = await load();
      if (isOpen && waitMs !== null) timer = setTimeout(() => void poll(), waitMs);
    };
    void poll();
    return () => {
      isOpen = false;
      clearTimeout(timer);
    };
  }, [code]);

  const act = async (call: () => Promise<GroupResult<GroupRide>>) => {
    if (isBusy) return;
    setBusy(true);
    const reply = await call();
    acts.current++;
    setBusy(false);
    if (!reply.ok) return reply.error === "gone" ? fail(reply.error) : onNote(groupErrorText(reply.error));
    setRide(reply.value);
    if (reply.value.joined) rememberRide(reply.value);
    else forgetRide(code);
  };
  const cancel = async () => {
    setBusy(true);
    const reply = await cancelRide(code, groupStore().key);
    acts.current++;
    setBusy(false);
    if (!reply.ok && reply.error !== "gone") {
      // Somebody has set out since the ride was last looked at.
      if (reply.error === "forbidden") setRide((shown) => shown && { ...shown, ridden: true });
      return onNote(groupErrorText(reply.error));
    }
    forgetRide(code);
    onList();
  };

  if (!ride) {
    return (
      <section className="card">
        <p role="status">{error ? groupErrorText(error) : translate("Lade ...")}</p>
        {error && (
          <button type="button" className="btn gr-first" onClick={onList}>
            {translate("Zur Übersicht")}
          </button>
        )}
      </section>
    );
  }
  const { key } = groupStore();
  const title = rideTitle(ride.title);
  const invite = async () => {
    const text = translateFormat("Fahr mit mir: {title}, {when}. Code {code}", {
      title,
      when: fixedWhenLabel(ride.start),
      code,
    });
    const outcome = await shareLink(title, text, rideShareUrl(code));
    setCopied(outcome === "copied");
    onNote(shareResultText(outcome));
  };
  return (
    <>
      <ScreenHero
        compact
        img={illustrationUrl("gruppen/wartebereich")}
        position="50% 70%"
        kicker={whenLabel(ride.start, nowMs)}
        title={title}
        sub={routeName(ride.route)}
      />
      <div className="gr-room">
        <RideFacts ride={ride} nowMs={nowMs}>
          <RideButtons
            ride={ride}
            nowMs={nowMs}
            isBusy={isBusy}
            onStart={() => onStart(ride)}
            onInvite={() => void invite()}
            onCancel={() => void cancel()}
            onJoin={() => void act(() => joinRide(code, key, name))}
            onLeave={() => void act(() => leaveRide(code, key))}
          />
          {isCopied && (
            <p className="note">
              {translate("Die Einladung mit dem Link ist kopiert. Füge sie in eine Nachricht an deine Freunde ein.")}
            </p>
          )}
        </RideFacts>
        <RidersCard ride={ride} />
        <ChatCard ride={ride} isBusy={isBusy} onSay={(phrase) => void act(() => sendRideChat(code, key, phrase))} />
      </div>
    </>
  );
}

function RideFacts({ ride, nowMs, children }: { ride: GroupRide; nowMs: number; children: ReactNode }) {
  const { online } = useSettings();
  const route = routeEntryById(ride.route);
  const phase = ridePhase(ride.start, nowMs);
  const isJoinable = rideJoinable(ride.start, nowMs);
  const isWaiting = phase === "soon" || phase === "open";
  const showsSeconds = isWaiting && countdownUnit(ride.start, nowMs) !== "";
  const laps = route?.loop ? ride.laps : 1;
  return (
    <section className="card gr-about" aria-label={translate("Gruppenfahrt")}>
      <div className="gr-pills">
        <PacePill pace={ride.pace} />
        {ride.joined && <JoinedPill />}
      </div>
      <p className="gr-facts">
        {route && (
          <span>{translateFormat("{km} km, {hm} Hm", { km: rideKm(route, laps), hm: rideAscent(route, laps) })}</span>
        )}
        {ride.laps > 1 && <span>{translateFormat("{n} Runden", { n: ride.laps })}</span>}
        {ride.bots !== undefined && ride.bots > 0 && <span>{translateFormat("{n} Begleiter", { n: ride.bots })}</span>}
        <span>{organiserText(ride)}</span>
      </p>
      <p className={`gr-countdown${isJoinable ? " gr-hot" : ""}`} role="timer" aria-live="polite">
        <span aria-hidden={showsSeconds}>
          {isWaiting ? countdownText(ride.start, nowMs) : rideStatusText(ride.start, nowMs)}
        </span>
        {showsSeconds && (
          <>
            {/* With the seconds, screen readers would never stop talking. */}
            <span className="only-read-aloud">{Math.ceil((ride.start - nowMs) / 60_000)}</span>
            <small>{translate("min bis zum Start")}</small>
          </>
        )}
      </p>
      {!route && (
        <p className="gr-fault">{translate("Diese Strecke fehlt in deiner App. Bitte die App aktualisieren.")}</p>
      )}
      {ride.joined && phase === "soon" && (
        <p className="note">{translate("Losfahren geht ab 15 Minuten vor dem Start. Alle starten gleichzeitig.")}</p>
      )}
      {ride.joined && phase === "open" && online && (
        <p>
          {translateFormat("Ihr wartet zusammen an der Startlinie. Um {time} geht es los.", {
            time: timeLabel(ride.start),
          })}
        </p>
      )}
      {ride.joined && isJoinable && !online && (
        <p className="note">{translate("Online fahren ist ausgeschaltet. Du fährst dann allein.")}</p>
      )}
      {children}
      {ride.joined && isJoinable && <NoTrainerBanner />}
      <p className="gr-code">
        <span className="note">{translate("Code")}</span>
        <strong>{ride.code}</strong>
      </p>
    </section>
  );
}

interface ButtonProps {
  ride: GroupRide;
  nowMs: number;
  isBusy: boolean;
  onStart: () => void;
  onJoin: () => void;
  onLeave: () => void;
  onInvite: () => void;
  onCancel: () => void;
}

function RideButtons({ ride, nowMs, isBusy, onStart, onJoin, onLeave, onInvite, onCancel }: ButtonProps) {
  const [isAsking, setAsking] = useState(false);
  const canStart = rideJoinable(ride.start, nowMs) && routeEntryById(ride.route) !== undefined;
  const canCancel = rideCancellable(ride, nowMs);
  if (isAsking && !canCancel) setAsking(false);
  return (
    <>
      <div className="actions">
        {ride.joined ? (
          <button type="button" className="btn primary gr-first" disabled={!canStart} onClick={onStart}>
            {translate("Losfahren")}
          </button>
        ) : (
          <button
            type="button"
            className="btn primary gr-first"
            disabled={ridePhase(ride.start, nowMs) === "over"}
            aria-disabled={isBusy}
            onClick={onJoin}
          >
            {translate("Beitreten")}
          </button>
        )}
        <button type="button" className="btn" onClick={onInvite}>
          {translate("Einladen")}
        </button>
        {ride.joined && !ride.mine && (
          <button type="button" className="btn" disabled={isBusy} onClick={onLeave}>
            {translate("Verlassen")}
          </button>
        )}
        {canCancel && !isAsking && (
          <button type="button" className="btn danger" disabled={isBusy} onClick={() => setAsking(true)}>
            {translate("Absagen")}
          </button>
        )}
      </div>
      {isAsking && (
        <div className="banner bad" role="alertdialog" aria-label={translate("Fahrt absagen?")}>
          <span>{translate("Fahrt absagen? Sie wird für alle gelöscht.")}</span>
          <span className="actions">
            <button type="button" className="btn primary" disabled={isBusy} onClick={onCancel}>
              {translate("Ja, absagen")}
            </button>
            <button type="button" className="btn" autoFocus onClick={() => setAsking(false)}>
              {translate("Nein")}
            </button>
          </span>
        </div>
      )}
    </>
  );
}

function RidersCard({ ride: { riders } }: { ride: GroupRide }) {
  return (
    <section className="card" aria-labelledby="gr-riders">
      <h3 id="gr-riders">{translateFormat("Dabei ({n})", { n: riders.length })}</h3>
      {riders.length <= 1 && (
        <Illustration name="gruppen/einladen" alt={translate("Zwei Radfahrer klatschen sich ab")} />
      )}
      <ul className="gr-lines">
        {riders.map(({ n, me, org }, i) => (
          <li key={`${n}${i}`} className={me ? "gr-me" : undefined}>
            <LetterBadge name={n} />
            <span className="gr-name">{n}</span>
            {org && <span className="pill">{translate("Veranstalter")}</span>}
            {me && <span className="pill ok">{translate("Du")}</span>}
          </li>
        ))}
      </ul>
    </section>
  );
}

function ChatCard({
  ride: { chat, joined },
  isBusy,
  onSay,
}: {
  ride: GroupRide;
  isBusy: boolean;
  onSay: (phrase: number) => void;
}) {
  return (
    <section className="card gr-chat" aria-labelledby="gr-chat">
      <h3 id="gr-chat">{translate("Nachrichten")}</h3>
      {chat.length === 0 ? (
        <p>{translate("Noch keine Nachrichten.")}</p>
      ) : (
        <ul className="gr-lines">
          {chat.slice(-shownLines).map(({ n, m, at, me }, i) => (
            <li key={`${at}${i}`} className={me ? "gr-me" : undefined}>
              <span className="gr-name">
                <strong>{n}</strong> {chatPhrase(m)}
              </span>
              <span className="note">{timeLabel(at)}</span>
            </li>
          ))}
        </ul>
      )}
      {joined ? (
        <div className="gr-phrases" role="group" aria-label={translate("Schnellnachrichten")}>
          {/* Not disabled while busy, or the button would lose the focus and the next press say something else. */}
          {chatPhrases.map((phrase, i) => (
            <button key={phrase} type="button" className="btn" aria-disabled={isBusy} onClick={() => onSay(i)}>
              {translate(phrase)}
            </button>
          ))}
        </div>
      ) : (
        <p className="note">{translate("Nach dem Beitreten kannst du Schnellnachrichten senden.")}</p>
      )}
    </section>
  );
}
