import type { PropsWithChildren, ReactNode } from "react";

interface Props {
  name: string;
  label: string;
  unit?: string;
  badge?: string;
  /** CSS class of the tile's colour, such as `zone-3`. */
  tone?: string;
  sub?: ReactNode;
}

/** Shows one value, large enough to be read at full effort. */
export function HudTile({ name, label, unit, badge, tone, sub, children }: PropsWithChildren<Props>) {
  return (
    <div className={`w-panel w-tile w-${name}${tone ? ` toned ${tone}` : ""}`}>
      <span className="w-label">
        {label}
        {badge && <b className="w-badge">{badge}</b>}
      </span>
      <span className="w-value">
        {children}
        {unit && <small>{unit}</small>}
      </span>
      {sub !== undefined && <span className="w-sub">{sub}</span>}
    </div>
  );
}
