import type { ReactNode } from "react";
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
  overlay?: ReactNode;
  pauseDialog?: ReactNode;
}

/** Every training ride fills the whole screen like this. */
export function TrainingRideLayout({ title, elapsedS, left, right, chart, hints, holding, overlay, pauseDialog }: Props) {
  return (
    <div className="tr-ride">
      <header className="tr-head"><h1>{title}</h1><span className="tr-clock">{formatDuration(elapsedS)}</span></header>
      <main className="tr-left">{left}</main>
      <section className="tr-tiles">{right}</section>
      <div className="tr-chart">{chart}</div>
      <RideKeyHints items={hints} holding={holding} />
      {overlay}
      {pauseDialog}
    </div>
  );
}
