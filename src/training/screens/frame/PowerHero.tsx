import type { ReactNode } from "react";
import { formatNumber } from "../../../i18n/format";
import { translate } from "../../../i18n/translate";
import { useShownZone } from "../../analysis/useShownZone";
import { Hero } from "./Hero";
import { PowerZonePill } from "./tiles";
import { needleAt, targetTone } from "./tones";

interface Props {
  powerW: number;
  ftpW: number;
  targetW: number | null;
  label?: string;
  targetLabel?: string;
  extra?: ReactNode;
}

export function PowerHero({
  powerW,
  ftpW,
  targetW,
  label = translate("Leistung 3 s"),
  targetLabel = translate("Ziel"),
  extra,
}: Props) {
  const goal = targetW !== null &&
    targetW > 0 && {
      tone: targetTone(powerW, targetW),
      needle: needleAt(powerW, targetW),
      target: { label: targetLabel, value: formatNumber(targetW), unit: "W" },
    };
  const zone = useShownZone(powerW, ftpW);
  return (
    <Hero
      label={label}
      pill={<PowerZonePill zone={zone} />}
      zone={zone}
      value={formatNumber(powerW)}
      unit="W"
      extra={extra}
      {...goal}
    />
  );
}
