import { formatElapsed, formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { AnimatedNumber } from "./AnimatedNumber";
import { gradeTone, type Climb } from "./climbs";
import { GradeWedge } from "./GradeWedge";
import type { RideHudState } from "./hudState";
import { HudTile } from "./HudTile";
import { gradeNote, kmText } from "./hudTexts";

export function SpeedTile({ h: { speedKmh, distM, timeS } }: { h: RideHudState }) {
  const average = timeS > 5 ? translateFormat("Ø {n}", { n: formatNumber((distM / timeS) * 3.6, 1) }) : "";
  return (
    <HudTile name="speed" label={translate("Geschwindigkeit")} unit="km/h" sub={average}>
      <AnimatedNumber value={speedKmh} digits={1} />
    </HudTile>
  );
}

export function TimeTile({ h: { timeS, lap, laps }, lapS }: { h: RideHudState; lapS: number }) {
  const [label, sub] =
    laps > 1
      ? [
          translateFormat("Runde {n}/{m}", { n: lap, m: laps }),
          translateFormat("Runde {t}", { t: formatElapsed(lapS) }),
        ]
      : [translate("Zeit"), ""];
  return (
    <HudTile name="time" label={label} sub={sub}>
      {formatElapsed(timeS)}
    </HudTile>
  );
}

export function DistanceTile({ h: { distM, totalM, collect, points } }: { h: RideHudState }) {
  return (
    <HudTile
      name="distance"
      label={translate("Strecke")}
      unit="km"
      badge={collect ? `◯ ${formatNumber(points)}` : undefined}
      sub={translateFormat("noch {km} km", { km: kmText(Math.max(0, totalM - distM)) })}
    >
      {kmText(distM)}
    </HudTile>
  );
}

export function GradeTile({ h: { gradePct, trainerGradePct }, climb }: { h: RideHudState; climb: Climb | null }) {
  return (
    <HudTile
      name="grade"
      label={translate("Steigung")}
      unit="%"
      tone={`grade-${gradeTone(gradePct)}`}
      sub={gradeNote(climb, gradePct, trainerGradePct)}
    >
      <GradeWedge gradePct={gradePct} />
      <AnimatedNumber value={gradePct} digits={1} />
    </HudTile>
  );
}
