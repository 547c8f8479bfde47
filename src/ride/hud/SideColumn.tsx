import { clamp } from "../../core/numbers";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { splitGap } from "../../online/groups/gapText";
import { LiveSegmentChip } from "../../training/progress/LiveSegmentChip";
import type { RoutePath } from "../../world/records";
import type { RideHudState } from "./hudState";
import { MiniMap } from "./MiniMap";

export function SideColumn({ h, route }: { h: RideHudState; route: RoutePath }) {
  const { map, online, seg, ghost, draft } = h;
  return (
    <div className="w-hud-side">
      {ghost && <GhostGapTile {...ghost} />}
      <LiveSegmentChip segment={seg} />
      <div className={`w-chip w-draft${draft > 0.05 ? " on" : ""}`}>
        <span className="w-label">{translate("Windschatten")}</span>
        <Bar share={draft} />
      </div>
      {online && <OnlineChip {...online} />}
      {map && <MiniMap map={map} route={route} />}
    </div>
  );
}

const Bar = ({ share }: { share: number }) => (
  <span className="w-bar">
    <i style={{ width: `${Math.round(clamp(share, 0, 1) * 100)}%` }} />
  </span>
);

function OnlineChip({ state, riders }: NonNullable<RideHudState["online"]>) {
  const text =
    state !== "online"
      ? translate("Offline")
      : riders === 0
        ? translate("Allein online")
        : translateFormat("{n} online", { n: riders });
  return (
    <div className={`w-chip w-online ${state}`}>
      <i className="dot" />
      {text}
    </div>
  );
}

function GhostGapTile({ s, m }: NonNullable<RideHudState["ghost"]>) {
  const isBehind = (s ?? m) > 0;
  const metres = formatNumber(Math.abs(m));
  const { text, unit } = s === null ? { text: `${isBehind ? "+" : "-"}${metres}`, unit: "m" } : splitGap(s);
  return (
    <div className={`w-gap ${isBehind ? "behind" : "ahead"}`}>
      <span className="w-label">{translate("Bestzeit")}</span>
      <span className="w-value">
        {text}
        <small>{unit}</small>
      </span>
      {s !== null && <span className="w-sub">{metres} m</span>}
    </div>
  );
}
