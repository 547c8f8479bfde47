import { useCallback, useEffect, useRef, useState, type ReactNode, type RefObject } from "react";
import { useRecordedRide } from "../../training/record/useRecordedRide";
import { useStored } from "../../training/record/useStored";
import { FaultGuard } from "../../ui/FaultGuard";
import { MomentChips } from "../../ui/moments/MomentChips";
import { useFxLevel } from "../../ui/useFxLevel";
import { useMediaQuery } from "../../ui/useMediaQuery";
import { usePageTitle } from "../../ui/usePageTitle";
import { routeCatalog, routeEntryById } from "../../world/routes/catalog";
import { RideHud } from "../hud/RideHud";
import type { ActionHandler } from "../hud/useChart";
import { recordGain } from "../session/finishRecord";
import type { WorldSelection } from "../session/worldSelection";
import { EventFinishOverlay } from "../../online/groups/event/EventFinishOverlay";
import type { EventRideInfo } from "../../online/groups/event/eventRide";
import { EventWaitCard } from "../../online/groups/event/EventWaitCard";
import { ActionBar } from "./ActionBar";
import { CancelledCard } from "./CancelledCard";
import { useClearArea } from "./clearArea";
import { SocialNotes } from "./SocialNotes";
import { usePhrasePicker } from "./usePhrasePicker";
import { FailureCard } from "./FailureCard";
import { FinishBand } from "./FinishBand";
import { FinishCard } from "./FinishCard";
import { LoadingCard } from "./LoadingCard";
import { OtherRiders } from "./OtherRiders";
import { PauseCard } from "./PauseCard";
import { RideReport } from "./RideReport";
import { TouchSteerLayer } from "./TouchSteerLayer";
import { useFinishOpening } from "./useFinishOpening";
import { useRideKeys } from "./useRideKeys";
import { type SessionParts, useRideSession } from "./useRideSession";
import { useTouchMode } from "./useTouchMode";
import { worldParts } from "./worldParts";
import "./ride.css";

interface Props {
  sel: WorldSelection;
  event?: EventRideInfo;
  onLeave: () => void;
  /** Starts the same ride again. */
  onRestart?: () => void;
  parts?: SessionParts;
}

const focusAfterMs = 30;
/** Seconds before the start at which the waiting card gives way to the countdown. */
const cardUntilS = 3;
const onlySelf: ReadonlySet<string> = new Set(["self"]);

/** One ride through a world, with everything that stands over it. */
export function RideView({ sel, event, onLeave, onRestart, parts = worldParts }: Props) {
  const def = routeEntryById(sel.routeId) ?? routeCatalog[0];
  const hostRef = useRef<HTMLDivElement>(null);
  const hudHandlerRef = useRef<ActionHandler>(null);
  const { session, phase, progress, hud, trace, toasts, moments, finish, results, error } = useRideSession(hostRef, {
    def,
    sel,
    event,
    parts,
  });
  const isOn = phase === "ride" || phase === "countdown";
  const [readsReport, setReport] = useState(false);
  const [isStored, onStored] = useStored(finish?.saved ? finish.stored : undefined);
  const isLost = isStored === false;
  const [fxLevel] = useFxLevel();
  const [isCheering, setCheering] = useState(false);
  const [isFinishOpen, openFinish] = useFinishOpening(
    finish !== null && !finish.early && fxLevel !== "off",
    isCheering,
  );
  const isAtLine = phase === "finish" && !isFinishOpen;
  const isOff = session?.clock.isOff === true && phase === "paused";
  const menu =
    error !== null ? "error" : isOff ? "off" : phase === "paused" || (phase === "finish" && !isAtLine) ? phase : null;
  const isTouched = useTouchMode();
  useRideKeys(session, hudHandlerRef);
  const picker = usePhrasePicker(session, isOn);
  // On an upright screen, open phrases stand where moments are celebrated.
  const isCovered = useMediaQuery("(max-aspect-ratio: 1/1)") && picker.line !== null;
  useMenuFocus(readsReport ? "report" : menu, hostRef);
  useClearArea(session, hostRef, hud ? (readsReport ? "report" : isAtLine ? "line" : phase) : "nothing");
  useEffect(() => session?.cover(readsReport), [session, readsReport]);
  usePageTitle(event?.title ?? def.name());

  // Stays the same function throughout the session, or the cards of a fork would be drawn anew with every HUD update.
  const pickFork = useCallback(
    (dir: -1 | 0 | 1) => {
      session?.forkPick(dir, true);
    },
    [session],
  );

  useRecordedRide({
    state: () =>
      error !== null || session?.phase === "finish" || session?.clock.isOff
        ? "over"
        : session?.phase === "paused"
          ? "paused"
          : "riding",
    // While the world is being built, there is nothing to pause.
    pause: () => (session && session.phase !== "loading" ? session.pause() : onLeave()),
    resume: () => session?.resume(),
    leave: () => (readsReport ? setReport(false) : onLeave()),
    onAction(action) {
      if (!session) return false;
      if (action === "up" && session.forkPick(0)) return true;
      // The controller's A greets. It must not also press the button that has the focus.
      if (isOn && action === "confirm") return true;
      const byW = action === "up" ? 5 : action === "down" ? -5 : 0;
      if (!isOn || session.ergWatts === null || byW === 0)
        return hudHandlerRef.current?.(action) === true || session.action(action);
      session.stepErg(byW);
      return true;
    },
  });

  let card: ReactNode = null;
  if (error !== null) card = <FailureCard error={error} onLeave={onLeave} />;
  else if (phase === "loading") card = <LoadingCard def={def} progress={progress} event={event} />;
  else if (session && event && isOff)
    card = <CancelledCard title={event.title} onLeave={onLeave} onAlone={() => session.resume()} />;
  else if (session && phase === "paused") {
    card = (
      <PauseCard
        session={session}
        view={hud?.view ?? session.camMode}
        ergW={hud?.erg ?? null}
        collect={sel.rings}
        onDiscard={() => {
          session.quit();
          onLeave();
        }}
      />
    );
  } else if (finish && isAtLine)
    card = <FinishBand timeS={finish.timeS} gainS={recordGain(finish)} onOpen={openFinish} />;
  else if (event && finish?.event && phase === "finish") {
    card = (
      <EventFinishOverlay
        event={event}
        finish={finish}
        results={results}
        bots={session?.botResults ?? []}
        companions={session?.companions ?? 0}
        ownIds={session?.ownIds ?? onlySelf}
        fellows={session?.fellows ?? []}
        onDone={onLeave}
      />
    );
  } else if (finish && phase === "finish") {
    card =
      readsReport && finish.ride ? (
        <RideReport ride={finish.ride} isStored={!isLost} onBack={() => setReport(false)} />
      ) : (
        <FinishCard
          finish={finish}
          isLost={isLost}
          onStored={onStored}
          onDetail={() => setReport(true)}
          onRestart={onRestart}
          isEvent={event !== undefined}
          others={
            session && (
              <OtherRiders session={session} results={results} award={finish.award} isEvent={event !== undefined} />
            )
          }
          onLeave={onLeave}
        />
      );
  }

  const chips = (
    <FaultGuard>
      <MomentChips
        moments={moments}
        level={fxLevel}
        held={isCovered || (phase !== "ride" && !isAtLine)}
        isOver={phase === "finish"}
        onBusy={setCheering}
      />
    </FaultGuard>
  );
  return (
    <main className="rx-stage">
      <div className="rx-host" ref={hostRef} />
      {session && phase !== "loading" && (
        <>
          {isTouched && phase === "ride" && <TouchSteerLayer session={session} hostRef={hostRef} />}
          {hud && (
            <FaultGuard>
              <RideHud
                h={hud}
                trace={trace}
                def={def}
                toasts={toasts}
                moments={chips}
                handler={hudHandlerRef}
                active={isOn}
                onFork={pickFork}
              />
            </FaultGuard>
          )}
          {isOn && hud && (
            <FaultGuard>
              <ActionBar session={session} ergW={hud.erg} picker={picker} canGreet={phase === "ride"} />
            </FaultGuard>
          )}
          {event && hud?.event && phase === "countdown" && (hud.event.waitS ?? 0) > cardUntilS && (
            <EventWaitCard event={event} hud={hud.event} />
          )}
          <FaultGuard>
            <SocialNotes session={session} />
          </FaultGuard>
        </>
      )}
      {card}
    </main>
  );
}

/** Focuses the main button of a card that opens. */
function useMenuFocus(menu: string | null, hostRef: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    if (menu === null) return undefined;
    const timer = setTimeout(() => {
      hostRef.current?.parentElement
        ?.querySelector<HTMLElement>(".w-overlay .btn.primary")
        ?.focus({ preventScroll: true });
    }, focusAfterMs);
    return () => clearTimeout(timer);
  }, [menu, hostRef]);
}
