import type { Badge, BadgeIconName } from "./badges";
import "./progress.css";

/** SVG paths on a grid of 24 × 24. */
const drawings: Readonly<Record<BadgeIconName, string>> = {
  star: "M12 3.2l2.7 5.6 6.1.8-4.5 4.2 1.1 6.1-5.4-2.9-5.4 2.9 1.1-6.1-4.5-4.2 6.1-.8z",
  flag: "M6 21V4M6 4.5c4-2 7.5 2 12 0v9c-4.5 2-8-2-12 0",
  map: "M3 6.5l6-2.5 6 2.5 6-2.5v13.5L15 20l-6-2.5L3 20zM9 4v13.5M15 6.5V20",
  marks: "M2.5 19.5h19M4 19.5l5.5-10 5.5 10M18.5 3.5l-3 5h4l-3 5",
  clock: "M21 12a9 9 0 1 1-18 0 9 9 0 0 1 18 0zM12 7v5l3.5 2",
  trophy:
    "M7.5 4h9v5.5a4.5 4.5 0 0 1-9 0zM7.5 5.5h-3V7a3.5 3.5 0 0 0 3.3 3.5M16.5 5.5h3V7a3.5 3.5 0 0 1-3.3 3.5M12 14v6M8 20.5h8",
  jersey: "M8 3.5L2.5 7l2.2 4.2 2.8-.9v10.2h9V10.3l2.8.9L21.5 7 16 3.5c-1 2.2-7 2.2-8 0z",
  road: "M9.5 4l-5 16M14.5 4l5 16M12 5v1.5M12 11v2M12 17.5V20",
  peak: "M2.5 19.5l6.5-12 3.3 6M10 19.5l5.5-9 6 9z",
  group:
    "M12.2 7.5a3.2 3.2 0 1 1-6.4 0 3.2 3.2 0 0 1 6.4 0zM3 19.5C3 16 5.5 14 9 14s6 2 6 5.5M15.5 4.6a3.2 3.2 0 0 1 0 5.8M18 14.5c2 .8 3 2.5 3 5",
  race: "M5 21V3.5M5 4h14v9.5H5M9.7 4v9.5M14.3 4v9.5M5 8.7h14",
  gauge: "M4.6 18a9 9 0 1 1 14.8 0M12 14.5L15.5 9M12 4.5v1.5M3.8 12h1.5M18.7 12h1.5",
  pulse: "M2.5 12.5h4L9 6l4.5 12.5 2.8-8 1.5 2h3.7",
};

export const BadgeIcon = ({ icon }: { icon: BadgeIconName }) => (
  <svg className="badge-icon" viewBox="0 0 24 24" aria-hidden="true">
    <path d={drawings[icon]} />
  </svg>
);

interface Props {
  badge: Pick<Badge, "icon" | "tier">;
  earned: boolean;
  size?: "s" | "m";
}

/** A badge as a medal. Its ring shows how rare the badge is; grey and locked until it is earned. */
export function BadgeMedal({ badge: { icon, tier }, earned, size = "m" }: Props) {
  return (
    <span className={`badge-medal ${earned ? `tier-${tier}` : "locked"} size-${size}`}>
      <BadgeIcon icon={icon} />
      {!earned && (
        <svg className="lock" viewBox="0 0 24 24" aria-hidden="true">
          <path d="M7.5 11V8a4.5 4.5 0 0 1 9 0v3M5.5 11h13v9h-13z" />
        </svg>
      )}
    </span>
  );
}
