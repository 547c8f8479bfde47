import type { ReactNode } from "react";
import { translate } from "../../../i18n/translate";
import { FaultGuard } from "../../../ui/FaultGuard";
import { safeText } from "../../../ui/safeText";
import { usePageTitle } from "../../../ui/usePageTitle";
import { useTitleFocus } from "../../../ui/useTitleFocus";
import { hasTrainer, useHubValue } from "../../../ui/useTrainerHub";
import { formatDuration } from "../../analysis/rideTexts";
import { RideKeyHints, type KeyHint } from "./RideKeyHints";
import { useWaitReason } from "./useWaitReason";
import "./ride.css";

interface Props {
  title: string;
  elapsedS: number;
  /** What the rider looks at most: the current step and the power or pulse. */
  left: ReactNode;
  /** Tiles with the rider's figures. */
  right: ReactNode;
  chart: ReactNode;
  hints: readonly KeyHint[];
  holding?: boolean;
  onHold?: (down: boolean) => void;
  overlay?: ReactNode;
  pauseDialog?: ReactNode;
}

/** Layout of all training rides, which fills the whole screen. */
export function TrainingRideLayout({
  title,
  elapsedS,
  left,
  right,
  chart,
  hints,
  holding,
  onHold,
  overlay,
  pauseDialog,
}: Props) {
  usePageTitle(title);
  const heading = useTitleFocus(title);
  // Why the resistance is held low, if it is. The plan waits as long as there is a reason.
  const safeReason = useHubValue((hub) => hub.safeReason);
  const isAlone = !useHubValue(hasTrainer);
  const waitReason = useWaitReason();
  const notice = waitReason ? safeText(waitReason) : isAlone ? translate("Kein Trainer verbunden") : null;
  return (
    <div className={`tr-ride${safeReason ? " waits" : ""}`}>
      <header className={`tr-head${notice ? " notice" : ""}`}>
        {/* Comes first, since Orca doesn't say a focused title that is a new screen's first text. */}
        <span className="tr-clock">{formatDuration(elapsedS)}</span>
        {notice ? (
          <p role="alert">{notice}</p>
        ) : (
          <h1 ref={heading} tabIndex={-1}>
            {title}
          </h1>
        )}
      </header>
      <main className="tr-left">
        <FaultGuard>{left}</FaultGuard>
      </main>
      <section className="tr-tiles">
        <FaultGuard>{right}</FaultGuard>
      </section>
      <div className="tr-chart">
        <FaultGuard>{chart}</FaultGuard>
      </div>
      <RideKeyHints items={hints} isPaused={Boolean(pauseDialog)} holding={holding} onHold={onHold} />
      {overlay}
      {pauseDialog}
    </div>
  );
}
