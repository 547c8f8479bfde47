import { useEffect, useEffectEvent, useState, type RefObject } from "react";
import { Disposer } from "../../core/disposer";
import { feedbackKinds, type RideMoment } from "../../core/feedback/rideMoment";
import type { GroupResultRow } from "../../core/groupResults";
import type { EventRideInfo } from "../../online/groups/event/eventRide";
import type { RidePhase, RouteEntry } from "../../world/records";
import type { RideHudState } from "../hud/hudState";
import { RideTrace } from "../hud/rideTrace";
import type { FinishRecord } from "../session/finishRecord";
import type { RideParts } from "../session/rideContext";
import { RideSession } from "../session/rideSession";
import type { RideToast } from "../session/rideToast";
import type { WorldSelection } from "../session/worldSelection";

/** What a ride's session has told so far. */
export interface RideNews {
  /** Null until the component is on the page. */
  session: RideSession | null;
  phase: RidePhase;
  /** Share of the world that has loaded, 0 to 1. */
  progress: number;
  hud: RideHudState | null;
  trace: RideTrace;
  toasts: readonly RideToast[];
  /** Latest moments, each of which is to be celebrated once. */
  moments: readonly RideMoment[];
  finish: FinishRecord | null;
  /** Results of an event, best first. */
  results: readonly GroupResultRow[];
  /** Why the world could not start. */
  error: string | null;
}

export type SessionParts = Pick<RideParts, "ports"> & Partial<RideParts>;

interface Ride {
  def: RouteEntry;
  sel: WorldSelection;
  event?: EventRideInfo;
  parts: SessionParts;
}

const toastMs = 1600;
const mostToasts = 4;
const mostMoments = 8;

const beginning = (): RideNews => ({
  session: null,
  phase: "loading",
  progress: 0,
  hud: null,
  trace: new RideTrace(),
  toasts: [],
  moments: [],
  finish: null,
  results: [],
  error: null,
});

/** Keeps one session for as long as the ride has equal values, even when they come in new objects. */
export function useRideSession(hostRef: RefObject<HTMLElement | null>, { def, sel, event, parts }: Ride): RideNews {
  const [news, setNews] = useState(beginning);
  const { laps, bots, ghost, rings, quality } = sel;
  const wanted = [def.id, laps, bots, ghost, rings, quality, event?.id].join();

  const open = useEffectEvent(
    (host: HTMLElement) =>
      new RideSession(host, { def, laps: def.loop ? laps : 1, bots, ghost, collect: rings, quality, event }, parts),
  );

  useEffect(() => {
    if (!hostRef.current) return undefined;
    const owned = new Disposer();
    const session = owned.own(open(hostRef.current));
    const first = { ...beginning(), session };
    const { trace } = first;
    const tell = (more: (now: RideNews) => Partial<RideNews>) =>
      setNews((now) => (now.session === session ? { ...now, ...more(now) } : now));
    setNews(first);

    // Hints (tier 0) from just before the line are dropped: the ride that they are about is over.
    session.onPhase = (phase) =>
      tell(({ moments }) =>
        phase === "finish"
          ? {
              phase,
              finish: session.finish,
              moments: moments.filter(({ kind, tier = feedbackKinds[kind].tier }) => tier > 0),
            }
          : { phase },
      );
    session.onHud = (hud) => {
      trace.take(hud, session.phase === "ride");
      tell(() => ({ hud }));
    };
    session.onToast = (toast) => {
      tell(({ toasts }) => ({ toasts: [...toasts, toast].slice(-mostToasts) }));
      const timer = setTimeout(
        () => tell(({ toasts }) => ({ toasts: toasts.filter(({ id }) => id !== toast.id) })),
        toastMs,
      );
      owned.defer(() => clearTimeout(timer));
    };
    session.onResults = (results) => tell(() => ({ results }));
    session.onMoment = (moment) => tell(({ moments }) => ({ moments: [...moments, moment].slice(-mostMoments) }));
    session
      .load((progress) => tell(() => ({ progress })))
      .catch((error: unknown) => tell(() => ({ error: error instanceof Error ? error.message : String(error) })));
    return () => owned.dispose();
  }, [hostRef, wanted]);
  return news;
}
