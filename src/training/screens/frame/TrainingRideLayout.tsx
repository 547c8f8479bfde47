import type { ReactNode } from "react";
import { FaultGuard } from "../../../ui/FaultGuard";
import { safeText } from "../../../ui/safeText";
import { useHubValue } from "../../../ui/useTrainerHub";
import { formatDuration } from "../../analysis/rideTexts";
import { RideKeyHints, type KeyHint } from "./RideKeyHints";
import "./ride.css";

interface Props {
  title: string;
  elapsedS: number;
  /** What the rider steers by. */
  left: ReactNode;
  /** Tiles. */
  right: ReactNode;
  chart: ReactNode;
  hints: readonly KeyHint[];
  holding?: boolean;
  onHold?: (down: boolean) => void;
  overlay?: ReactNode;
  pauseDialog?: ReactNode;
}

/** Every training ride fills the whole screen like this. */
export function TrainingRideLayout({ title, elapsedS, left, right, chart, hints, holding, onHold, overlay, pauseDialog }: Props) {
  // The plan waits as long as there is one.
  const safeReason = useHubValue((hub) => hub.safeReason);
  return (
    <div className={`tr-ride${safeReason ? " waits" : ""}`}>
      <header className="tr-head">
        {safeReason ? <p role="alert">{safeText(safeReason)}</p> : <h1>{title}</h1>}
        <span className="tr-clock">{formatDuration(elapsedS)}</span>
      </header>
      <main className="tr-left"><FaultGuard>{left}</FaultGuard></main>
      <section className="tr-tiles"><FaultGuard>{right}</FaultGuard></section>
      <div className="tr-chart"><FaultGuard>{chart}</FaultGuard></div>
      <RideKeyHints items={hints} holding={holding} onHold={onHold} />
      {overlay}
      {pauseDialog}
    </div>
  );
}
