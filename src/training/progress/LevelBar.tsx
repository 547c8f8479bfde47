import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { levelPercent, type LevelInfo } from "./points";
import "./progress.css";

export function LevelBar({ info }: { info: LevelInfo }) {
  const percent = levelPercent(info);
  return (
    <span
      className="level-bar"
      role="progressbar"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
      aria-label={translateFormat("Level {n}", { n: info.level })}
    >
      <i style={{ width: `${percent}%` }} />
    </span>
  );
}

export const LevelPointsText = ({ info: { points, next } }: { info: LevelInfo }) =>
  next === null
    ? translate("Höchstes Level erreicht")
    : translateFormat("{p} von {n} Punkten", { p: formatNumber(points), n: formatNumber(next) });

const radius = 42;
const around = 2 * Math.PI * radius;

export function LevelRing({ info: { level, frac } }: { info: LevelInfo }) {
  return (
    <span className="level-ring">
      <svg viewBox="0 0 100 100" aria-hidden="true">
        <circle cx="50" cy="50" r={radius} />
        <circle
          className="filled"
          cx="50"
          cy="50"
          r={radius}
          strokeDasharray={`${(around * frac).toFixed(1)} ${around.toFixed(1)}`}
        />
      </svg>
      <b>{level}</b>
    </span>
  );
}
