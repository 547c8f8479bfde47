import { unbroken } from "./unbroken";

interface Props {
  n: number | null;
  /** What comes then, and its zone. */
  what?: string;
  zone?: number;
}

/** The last three seconds of a step: the colour of what comes then flows into the card. */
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
