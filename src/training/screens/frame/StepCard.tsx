import type { ReactNode } from "react";
import { formatDuration } from "../../analysis/rideTexts";
import { Figure } from "./Figure";
import { unbroken } from "./unbroken";

interface Props {
  /** Zone of the power that is asked for. */
  zone: number;
  name: string;
  /** Which one of how many. */
  count?: string;
  remainingS: number;
  note: string;
  /** The last seconds cover the card. */
  countdown?: ReactNode;
}

/** What is to be ridden now and for how long. Its colour is felt from the corner of the eye. */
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
