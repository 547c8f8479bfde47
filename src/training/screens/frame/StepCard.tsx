import type { ReactNode } from "react";
import { formatDuration } from "../../analysis/rideTexts";
import { Figure } from "./Figure";
import { unbroken } from "./unbroken";

interface Props {
  /** Zone of the power that is asked for. */
  zone: number;
  name: string;
  /** Which interval this is, such as "2 of 5". */
  count?: string;
  remainingS: number;
  note: string;
  /** Countdown that covers the card in the last seconds. */
  countdown?: ReactNode;
}

/** Shows what is to be ridden now, and for how long. The zone's colour is noticed without looking at it. */
export function StepCard({ zone, name, count, remainingS, note, countdown }: Props) {
  return (
    <div className={`tr-step zone-${zone}`}>
      <div className="tr-step-name">
        {name}
        {count && (
          <>
            {" "}
            <small>{unbroken(count)}</small>
          </>
        )}
      </div>
      <Figure value={formatDuration(Math.ceil(remainingS))} />
      <div className="tr-next">{unbroken(note)}</div>
      {countdown}
    </div>
  );
}
