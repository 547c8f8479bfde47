import { formatNumber } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import { formatGap } from "../../online/groups/gapText";
import { JerseyIcons } from "../../training/progress/JerseyIcon";
import type { RideHudState } from "./hudState";

interface Props {
  riders: NonNullable<RideHudState["nearby"]>;
  jerseys: RideHudState["jerseys"];
  /** The rider's own power as the large tile shows it, so that both places show the same number. */
  ownW: number;
  riderKg: number;
}

export function NearbyList({ riders, jerseys, ownW, riderKg }: Props) {
  return (
    <ul className="w-nearby" aria-label={translate("Fahrer in der Nähe")}>
      {riders.map(({ id, name, self, person, gapS, powerW, wkg }) => (
        <li key={id} className={self ? "self" : `${gapS >= 0 ? "ahead" : "behind"} ${person ? "friend" : "bot"}`}>
          <span className="gap">{!self && formatGap(gapS)}</span>
          <span className="name">
            {person && !self && <i className="dot" role="img" aria-label={translate("Online")} />}
            <span>{name}</span>
            <JerseyIcons kinds={jerseys.get(id)} />
          </span>
          <span>
            {wkg === null
              ? `${formatNumber(self ? ownW : powerW)} W`
              : `${formatNumber(self ? ownW / riderKg : wkg, 1)} W/kg`}
          </span>
        </li>
      ))}
    </ul>
  );
}
