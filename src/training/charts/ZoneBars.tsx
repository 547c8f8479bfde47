import { roundTo } from "../../core/numbers";
import { translateFormat } from "../../i18n/translate";
import { formatDuration } from "../analysis/rideTexts";
import { cadenceBounds, hrZoneName, powerZoneName } from "../analysis/zones";
import "./charts.css";

interface Row {
  label: React.ReactNode;
  tone: string;
}

function Bars({ seconds, rowOf }: { seconds: readonly number[]; rowOf: (i: number) => Row }) {
  const most = Math.max(1, ...seconds);
  const total = Math.max(
    1,
    seconds.reduce((sum, each) => sum + each, 0),
  );
  return (
    <ul className="zone-bars">
      {seconds.map((each, i) => {
        const { label, tone } = rowOf(i);
        return (
          <li key={tone + String(i)} className={tone}>
            <span>{label}</span>
            <span className="bar">
              <i style={{ width: `${(each / most) * 100}%` }} />
            </span>
            <span className="share">
              {formatDuration(each)} · {roundTo((each / total) * 100)} %
            </span>
          </li>
        );
      })}
    </ul>
  );
}

export function ZoneBars({ seconds, kind }: { seconds: readonly number[]; kind: "power" | "hr" }) {
  const rowOf = (zone: number) => ({
    label: (
      <>
        <b>Z{zone + 1}</b> {kind === "power" ? powerZoneName(zone) : hrZoneName(zone)}
      </>
    ),
    tone: `zone-${zone}`,
  });
  return <Bars seconds={seconds} rowOf={rowOf} />;
}

export function CadenceBins({ seconds }: { seconds: readonly number[] }) {
  const last = cadenceBounds.length;
  const rowOf = (i: number) => ({
    label:
      i === 0
        ? `< ${cadenceBounds[0]}`
        : i === last
          ? `≥ ${cadenceBounds[last - 1]}`
          : translateFormat("{a} bis {b}", { a: cadenceBounds[i - 1], b: cadenceBounds[i] - 1 }),
    tone: "series-cadence",
  });
  return <Bars seconds={seconds} rowOf={rowOf} />;
}
