import { jerseyPath } from "../../core/jerseyPath";
import type { MarkKind } from "../../core/rideEvents";
import { jerseyName } from "./courseMarks";
import "./progress.css";

/** Green with a bolt for the sprint, red with a mountain for the climb. */
export function JerseyIcon({ kind }: { kind: MarkKind }) {
  return (
    <svg className={`jersey ${kind}`} viewBox="0 0 24 24" role="img" aria-label={jerseyName(kind)}>
      <path className="cloth" d={jerseyPath} />
      <path className="sign" d={kind === "sprint" ? "M13 8.5l-4 5.5h3l-1 4.5 4-6h-3z" : "M7.8 17.5l4.2-7 4.2 7z"} />
    </svg>
  );
}

export function JerseyIcons({ kinds }: { kinds?: readonly MarkKind[] }) {
  return kinds?.length ? (
    <span className="jerseys">
      {kinds.map((kind) => (
        <JerseyIcon key={kind} kind={kind} />
      ))}
    </span>
  ) : null;
}
