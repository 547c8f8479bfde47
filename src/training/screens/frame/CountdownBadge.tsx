/** The last seconds of a step, and what comes then. */
export function CountdownBadge({ n, what }: { n: number | null; what?: string }) {
  return n !== null && (
    <div className="tr-countdown" role="alert">
      <b key={n}>{n}</b>
      {what && <span>{what}</span>}
    </div>
  );
}
