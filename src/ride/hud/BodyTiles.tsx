import { formatNumber } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import { hrSettings } from "../../training/analysis/hrSettings";
import { useShownZone } from "../../training/analysis/useShownZone";
import { hrZoneIndex, hrZoneName, powerZoneName } from "../../training/analysis/zones";
import { AnimatedNumber } from "./AnimatedNumber";
import { HudTile } from "./HudTile";

export function PowerTile({ powerW, ftpW, riderKg }: { powerW: number; ftpW: number; riderKg: number }) {
  const zone = useShownZone(powerW, ftpW);
  const sub = [ftpW > 0 && powerZoneName(zone), riderKg > 0 && `${formatNumber(powerW / riderKg, 1)} W/kg`].filter(
    Boolean,
  );
  return (
    <HudTile
      name="power"
      label={translate("Leistung")}
      unit="W"
      badge={ftpW > 0 ? `Z${zone + 1}` : undefined}
      tone={ftpW > 0 ? `zone-${zone}` : undefined}
      sub={sub.map((text) => (
        <span key={String(text)}>{text}</span>
      ))}
    >
      <AnimatedNumber value={powerW} />
    </HudTile>
  );
}

export function PulseTile({ hr }: { hr: number }) {
  const zone = hrZoneIndex(hr, hrSettings().maxHr);
  return (
    <HudTile
      name="pulse"
      label={translate("Puls")}
      unit="bpm"
      badge={`Z${zone + 1}`}
      tone={`zone-${zone + 1}`}
      sub={<span>{hrZoneName(zone)}</span>}
    >
      <AnimatedNumber value={hr} />
    </HudTile>
  );
}

/** Shows the cadence. An empty `sub` keeps the second line free, where the tiles beside this one have one. */
export function CadenceTile({ rpm, sub }: { rpm: number; sub?: "" }) {
  return (
    <HudTile name="cadence" label={translate("Trittfrequenz")} unit={translate("U/min")} sub={sub}>
      <AnimatedNumber value={rpm} />
    </HudTile>
  );
}
