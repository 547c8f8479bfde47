import type { ReactNode } from "react";
import { formatNumber } from "../../../i18n/format";
import { translate } from "../../../i18n/translate";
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

/** The number that the rider looks at most, and how far it is from its target. */
export function PowerHero({ powerW, ftpW, targetW, label = translate("Leistung 3 s"), targetLabel = translate("Ziel"), extra }: Props) {
  const hasTarget = targetW !== null && targetW > 0;
  return (
    <div className={`tr-hero${hasTarget ? ` tone-${targetTone(powerW, targetW)}` : ""}`}>
      <div className="tr-hero-head"><span>{label}</span><PowerZonePill powerW={powerW} ftpW={ftpW} /></div>
      <div className="tr-big">{formatNumber(powerW)}<small>W</small></div>
      <div className="tr-hero-foot">
        {hasTarget && <span>{targetLabel} <b>{formatNumber(targetW)} W</b></span>}
        {extra && <span>{extra}</span>}
      </div>
      {hasTarget && <div className="tr-gauge" aria-hidden="true"><i style={{ left: `${needleAt(powerW, targetW) * 100}%` }} /></div>}
    </div>
  );
}
