import type { ControllerButton } from "../../core/records";
import { translate } from "../../i18n/translate";
import { isPaddlePulled } from "./checkedHints";

interface Props {
  side: "left" | "right";
  pressed: ReadonlySet<ControllerButton>;
  /** How far the paddle is pushed, −1 to 1. */
  paddle: number;
}

const sides = {
  left: {
    name: "Controller links",
    x: 128,
    keys: ["up", "left", "right", "down"],
    glyphs: "↑←→↓",
    shift: ["shiftUpL", "shiftDownL"],
    on: "onL",
    paddle: "paddleL",
  },
  right: {
    name: "Controller rechts",
    x: 92,
    keys: ["y", "z", "a", "b"],
    glyphs: "YZAB",
    shift: ["shiftUpR", "shiftDownR"],
    on: "onR",
    paddle: "paddleR",
  },
} as const;
/** Places of the top, left, right and bottom key: x from the middle of the four, y from the top of the drawing. */
const places = [
  [0, 62],
  [-30, 92],
  [30, 92],
  [0, 122],
] as const;
const paddleLength = 84;

/** Drawing of the left or right controller, as it sits on the handlebar. */
export function HandlebarPadDrawing({ side, pressed, paddle }: Props) {
  const half = sides[side];
  const lit = (on: boolean) => (on ? "lit" : undefined);
  return (
    <svg className="pad-drawing" viewBox="0 0 220 180" role="img" aria-label={translate(half.name)}>
      <g transform={side === "right" ? "translate(220 0) scale(-1 1)" : undefined}>
        <path className="clamp" d="M52 92H66M34 74a18 18 0 1 1 0 36 18 18 0 0 1 0-36" />
        <path
          className="body"
          d="M92 32h72c18 0 30 12 31 30l2 56c1 26-16 46-42 46h-46c-26 0-43-20-42-46l2-56c1-18 5-30 23-30z"
        />
        <rect
          className={`shifter ${lit(half.shift.some((id) => pressed.has(id))) ?? ""}`}
          x="201"
          y="66"
          width="11"
          height="54"
          rx="5.5"
        />
        <rect
          className={`paddle ${lit(isPaddlePulled(paddle) || pressed.has(half.paddle)) ?? ""}`}
          x="86"
          y="9"
          width={paddleLength}
          height="14"
          rx="7"
        />
        <rect
          className="paddle-fill"
          x="86"
          y="9"
          width={paddleLength * Math.min(1, Math.abs(paddle))}
          height="14"
          rx="7"
        />
        <circle className={`led ${lit(pressed.has(half.on)) ?? ""}`} cx="128" cy="151" r="4" />
      </g>
      {half.keys.map((id, i) => {
        const [dx, y] = places[i]!;
        return (
          <g key={id} className={`pad-button ${lit(pressed.has(id)) ?? ""}`} data-pad={half.glyphs[i]}>
            <circle cx={half.x + dx} cy={y} r="14" />
            <text x={half.x + dx} y={y}>
              {half.glyphs[i]}
            </text>
          </g>
        );
      })}
    </svg>
  );
}
