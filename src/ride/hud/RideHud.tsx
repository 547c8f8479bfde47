import { useMemo, type ReactNode, type RefObject } from "react";
import { roundTo } from "../../core/numbers";
import { trainerHub } from "../../core/trainerHub";
import { TrainerOffer } from "../../devices/TrainerOffer";
import { translate } from "../../i18n/translate";
import { safeText } from "../../ui/safeText";
import { useMediaQuery } from "../../ui/useMediaQuery";
import type { RouteEntry } from "../../world/records";
import { routePathFor } from "../../world/routes/catalog";
import type { RideToast } from "../session/rideToast";
import { CadenceTile, PowerTile, PulseTile } from "./BodyTiles";
import { nextClimb } from "./climbs";
import { ForkCards } from "./ForkCards";
import { GearBlock, GearFlash } from "./GearBlock";
import { ChartTab, HistoryChart } from "./HistoryChart";
import type { RideHudState } from "./hudState";
import { NearbyList } from "./NearbyList";
import { ProfilePanel } from "./ProfilePanel";
import type { RideTrace } from "./rideTrace";
import { SideColumn } from "./SideColumn";
import { TurnIndicator } from "./TurnIndicator";
import { useChart, type ActionHandler } from "./useChart";
import { DistanceTile, GradeTile, SpeedTile, TimeTile } from "./WayTiles";
import "./hud.css";

interface Props {
  h: RideHudState;
  /** Averages and history of the ride. `h` has been added to it already. */
  trace: RideTrace;
  def: RouteEntry;
  toasts: readonly RideToast[];
  /** What is celebrated right now. */
  moments?: ReactNode;
  /** Filled in by the display with its function for a controller's buttons. */
  handler: RefObject<ActionHandler | null>;
  active?: boolean;
  onFork: (dir: -1 | 0 | 1) => void;
}

/**
 * Everything that a rider reads while riding. The classes that begin with "w-" are also looked up by the name tags,
 * which keep clear of them.
 */
export function RideHud({ h, trace, def, toasts, moments, handler, active = true, onFork }: Props) {
  const {
    settings: { ftpW, riderKg },
  } = trainerHub;
  const isTall = useMediaQuery("(max-aspect-ratio: 1/1)");
  /**
   * Whether the window is too low for the chart, which would cover friends and fixed watts, or the buttons for the
   * ride.
   */
  const isLow = useMediaQuery("(height < 350px)");
  const [chart, setChart] = useChart({ active, collect: h.collect, handlerRef: handler });
  const route = routePathFor(def);
  const { ahead, hr, fork, gear, gears } = h;
  const [way, atM, endM] = [ahead?.route ?? route, roundTo(ahead?.at ?? h.profM, 25), ahead?.end ?? h.profTotalM];
  const climb = useMemo(() => nextClimb(way, atM, endM), [way, atM, endM]);

  const cadence = <CadenceTile rpm={h.cadenceRpm} sub={isTall ? undefined : ""} />;
  const time = <TimeTile h={h} lapS={trace.lapS} />;
  const distance = <DistanceTile h={h} />;
  const isAlone = active && !h.safe && !h.hasTrainer;
  const notice = h.safe ? safeText(h.safe) : isAlone ? translate("Kein Trainer verbunden") : null;
  const marks = [
    "w-hud night",
    isTall ? "tall" : "wide",
    isLow ? "low" : chart.on && "with-chart",
    hr !== null && "with-pulse",
    h.erg !== null && "with-erg",
    fork && "with-fork",
  ]
    .filter(Boolean)
    .join(" ");
  return (
    <div className={marks}>
      <div className="w-top">
        <div className="w-group">
          <PowerTile powerW={trace.powerW} ftpW={ftpW} riderKg={riderKg} />
          {hr !== null && <PulseTile hr={hr} />}
          {(!isTall || hr === null) && cadence}
        </div>
        <div className="w-group">
          <SpeedTile h={h} />
          {!isTall && time}
          {!isTall && distance}
        </div>
      </div>
      <div className="w-foot">
        {h.nearby && <NearbyList riders={h.nearby} jerseys={h.jerseys} ownW={trace.powerW} riderKg={riderKg} />}
        <SideColumn h={h} route={route} />
        {h.turn && <TurnIndicator turn={h.turn} />}
        <div className="w-chart-slot">
          {!isLow &&
            (chart.on ? (
              <HistoryChart
                history={trace.history}
                hasPulse={hr !== null}
                ftpW={ftpW}
                prefs={chart}
                onPrefs={setChart}
              />
            ) : (
              <ChartTab onOpen={() => setChart({ ...chart, on: true })} />
            ))}
        </div>
        {isTall && (
          <div className="w-strip w-group">
            {hr !== null && cadence}
            {time}
            {distance}
          </div>
        )}
        <div className="w-bottom">
          <GradeTile h={h} climb={climb} />
          <ProfilePanel h={h} route={route} climb={climb} />
          <GearBlock gear={gear} gears={gears} active={active} />
        </div>
      </div>
      <GearFlash gear={gear} gears={gears} />
      {h.countdown > 0 && (
        <div key={h.countdown} className="w-countdown">
          {h.countdown}
        </div>
      )}
      <div className="w-sky">
        {fork && <ForkCards fork={fork} onFork={onFork} />}
        {notice && (
          <div className="w-safe" role="status">
            {notice}
          </div>
        )}
        {isAlone && <TrainerOffer />}
        {moments}
        <div className="w-toasts" aria-live="polite">
          {toasts.map(({ id, text, kind }) => (
            <div key={id} className={`w-toast ${kind}`}>
              {text}
            </div>
          ))}
        </div>
      </div>
    </div>
  );
}
