import { translate, translateFormat } from "../../../i18n/translate";
import type { RouteEntry } from "../../../world/records";
import { rideAscent, rideKm } from "../../../world/routes/routeFigures";
import type { LobbyCounts } from "../live/eventLobbySocket";
import type { ScheduledEvent } from "../protocol/events";
import { dayLabel, timeLabel, whenLabel } from "../rideTexts";
import { eventKindLabel, eventStatus, eventStatusText, eventTitle } from "../eventTexts";
import { paceLabel } from "./groupTexts";

interface Props {
  event: ScheduledEvent;
  route: RouteEntry;
  nowMs: number;
  isNext: boolean;
  /** Unknown without a connection. */
  counts: LobbyCounts | undefined;
  isRegistered: boolean;
  onRegister: () => void;
  onJoin: () => void;
}

export function EventCard({ event, route, nowMs, isNext, counts, isRegistered, onRegister, onJoin }: Props) {
  const { tplId, kind, startAt, laps, wkg } = event;
  const status = eventStatus(startAt, nowMs);
  const isLive = status === "open" || status === "running";
  const title = eventTitle(tplId);
  const statusText = eventStatusText(status, startAt, nowMs);
  return (
    <article
      className={`card ev-card${isNext ? " ev-next" : ""}${isLive ? " ev-live" : ""}`}
      aria-label={`${title}, ${whenLabel(startAt, nowMs)}`}
    >
      <p className="gr-when">
        <span>{dayLabel(startAt, nowMs)}</span>
        <strong>{timeLabel(startAt)}</strong>
      </p>
      <div className="gr-what">
        <h4 className="gr-title">
          {title} <span className={`pill ${kind === "race" ? "warn" : "ok"}`}>{eventKindLabel(kind)}</span>
        </h4>
        <p className="gr-facts">
          <span>{route.name()}</span>
          <span>{translateFormat("{km} km", { km: rideKm(route, laps) })}</span>
          <span>{translateFormat("{hm} Hm", { hm: rideAscent(route, laps) })}</span>
          {wkg && <span>{paceLabel({ m: "w", lo: wkg[0], hi: wkg[1] })}</span>}
        </p>
        <p className="gr-status">
          {statusText && <span className={isLive ? "gr-hot" : undefined}>{statusText}</span>}
          {counts && (
            <span>{translateFormat("{r} angemeldet, {h} da", { r: counts.registered, h: counts.present })}</span>
          )}
        </p>
      </div>
      {isLive ? (
        <button type="button" className="btn primary" onClick={onJoin}>
          {translate(status === "running" ? "Einsteigen" : "Beitreten")}
        </button>
      ) : (
        <button type="button" className="btn" aria-pressed={isRegistered} onClick={onRegister}>
          <svg viewBox="0 0 24 24" aria-hidden="true" className={isRegistered ? "ev-bell on" : "ev-bell"}>
            <path d="M6 17V11a6 6 0 0112 0v6l2 2H4zM10 21h4" />
          </svg>
          {translate(isRegistered ? "Angemeldet" : "Anmelden")}
        </button>
      )}
    </article>
  );
}
