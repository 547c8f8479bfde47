import { prefersReducedMotion } from "../../ui/reducedMotion";
import { leg } from "./lakeShapes";

const round = "0.85s";
const turns = Array.from({ length: 25 }, (_, i) => i / 24);
const points = (turn: number) =>
  leg(turn)
    .map(({ x, y }) => `${x.toFixed(1)},${y.toFixed(1)}`)
    .join(" ");

/** Somebody on a road bike, pedalling. The rear axle is at 0, 0. */
export function Rider() {
  const isMoving = !prefersReducedMotion();
  const legFrom = (start: number, side: string) => (
    <polyline className={`leg ${side}`} points={points(start)}>
      {isMoving && (
        <animate
          attributeName="points"
          dur={round}
          repeatCount="indefinite"
          values={turns.map((turn) => points(turn + start)).join(";")}
        />
      )}
    </polyline>
  );
  return (
    <svg className="rider" viewBox="-36 -130 160 164" aria-hidden="true">
      <marker id="shoe" viewBox="-5 -4 16 8" markerWidth="16" markerHeight="8" markerUnits="userSpaceOnUse" orient="0">
        <path d="M-4-3Q4-3 10 1Q10 3 8 3H-4Z" />
      </marker>
      {legFrom(0.62, "far")}
      {[0, 88].map((x) => (
        <g key={x} transform={`translate(${x} 0)`}>
          <circle className="tyre" r="29" />
          <path className="spokes" d="M-28 0H28M0-28V28M-20-20L20 20M-20 20L20-20">
            {isMoving && (
              <animateTransform
                attributeName="transform"
                type="rotate"
                from="0"
                to="360"
                dur="0.5s"
                repeatCount="indefinite"
              />
            )}
          </path>
        </g>
      ))}
      <path
        className="frame"
        d="M0 0L38 6L72-42L24-40L38 6M0 0L24-40L20-52M88 0L71-48M12-53H28M70-49L80-51Q90-48 84-38"
      />
      <path className="arm" d="M54-94L62-66L82-53" />
      <path className="back" d="M19-62Q26-88 53-95" />
      <circle className="head" cx="66" cy="-107" r="8" />
      <path className="helmet" d="M54-108Q56-121 69-119Q78-117 78-109Z" />
      {legFrom(0.12, "near")}
    </svg>
  );
}
