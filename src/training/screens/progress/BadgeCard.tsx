import { formatNumber } from "../../../i18n/format";
import { translate } from "../../../i18n/translate";
import { formatDateTime } from "../../analysis/rideTexts";
import { BadgeMedal } from "../../progress/BadgeMedal";
import type { Badge } from "../../progress/badges";

interface Props {
  badge: Badge;
  /** When it was earned; undefined for one that is still to earn. */
  earnedAt?: number;
  current?: number;
  target?: number;
}

export function BadgeCard({ badge, earnedAt, current = 0, target = 0 }: Props) {
  const isEarned = earnedAt !== undefined;
  return (
    <li className={`badge-card${isEarned ? "" : " to-earn"}`}>
      <BadgeMedal badge={badge} earned={isEarned} />
      <div>
        <b>{badge.name()}</b>
        <p>{badge.desc()}</p>
        {isEarned ? (
          <small>{formatDateTime(earnedAt, false)}</small>
        ) : current >= target ? (
          <small className="new-best">{translate("Geschafft, kommt mit der nächsten Fahrt.")}</small>
        ) : (
          target > 1 && (
            <small className="goal">
              <span className="level-bar">
                <i style={{ width: `${(current / target) * 100}%` }} />
              </span>
              {formatNumber(current)} / {formatNumber(target)}
            </small>
          )
        )}
      </div>
    </li>
  );
}
