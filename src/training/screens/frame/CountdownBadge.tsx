import { unbroken } from "./unbroken";

interface Props {
  n: number | null;
  /** Summary of the next step, whose power zone is `zone`. */
  what?: string;
  zone?: number;
}

/** Counts down the last three seconds of a step, while the colour of the next one flows into the card. */
export function CountdownBadge({ n, what, zone }: Props) {
  return (
    n !== null && (
      <div className="tr-countdown" role="alert">
        {zone !== undefined && <i className={`zone-${zone}`} style={{ scale: `${(4 - n) / 3} 1` }} />}
        <b key={n}>{n}</b>
        {what && <span>{unbroken(what)}</span>}
      </div>
    )
  );
}
