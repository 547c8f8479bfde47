import { useMemo } from "react";
import { clamp, roundTo } from "../../core/numbers";
import { formatNumber } from "../../i18n/format";
import type { RoutePath } from "../../world/records";
import { gradeTone, type Climb } from "./climbs";
import type { RideHudState } from "./hudState";
import { near, nearProfile, nearSelfX, nearSpanM, overview, overviewPath } from "./profilePaths";

interface Props {
  h: RideHudState;
  route: RoutePath;
  climb: Climb | null;
}

const share = (part: number, whole: number) => `${((part / whole) * 100).toFixed(2)}%`;
const aheadX = (metres: number) => share(near.backM + metres, nearSpanM);

/** The road just ahead, and below it the whole ride. */
export function ProfilePanel({ h: { ahead, profM, profTotalM, others, ghostDistM }, route, climb }: Props) {
  const atM = roundTo(ahead?.at ?? profM, 4);
  const endM = ahead?.end ?? profTotalM;
  const way = ahead?.route ?? route;
  const { line, fills, selfY } = useMemo(() => nearProfile(way, atM, endM), [way, atM, endM]);
  const whole = useMemo(() => overviewPath(route, profTotalM), [route, profTotalM]);
  const riders = [
    ...others.map((distM) => ({ distM, kind: "bot" })),
    ...(ghostDistM === null ? [] : [{ distM: ghostDistM, kind: "ghost" }]),
  ].filter(({ distM }) => distM >= profM - near.backM && distM <= profM + near.aheadM);
  const doneX = profTotalM > 0 ? clamp(profM / profTotalM, 0, 1) * overview.width : 0;
  const perM = profTotalM > 0 ? overview.width / profTotalM : 0;
  return (
    <div className="w-panel w-profile" aria-hidden="true">
      <div className="w-near">
        <svg viewBox={`0 0 ${near.width} ${near.height}`} preserveAspectRatio="none">
          {fills.map(({ tone, path }) => (
            <path key={tone} className={`grade-${tone}`} d={path} />
          ))}
          <path className="line" d={line} />
          {riders.map(({ distM, kind }, i) => {
            const x = ((distM - profM + near.backM) / nearSpanM) * near.width;
            return <path key={i} className={kind} d={`M${x.toFixed(1)} ${0.15 * near.height}V${near.height}`} />;
          })}
          <rect className="behind" width={nearSelfX} height={near.height} />
          <path className="self" d={`M${nearSelfX} 0V${near.height}`} />
        </svg>
        {[500, 1000, 1500].map((m) => (
          <i key={m} className="tick" style={{ left: aheadX(m) }}>
            {m === 1000 && "1 km"}
          </i>
        ))}
        {climb && climb.inM >= 0 && climb.inM <= 1600 && (
          <b
            className={`climb grade-${gradeTone(climb.pct)}`}
            style={{ left: `min(${aheadX(climb.inM)}, 100% - 4.1em)` }}
          >
            {formatNumber(climb.pct, 1)} %
          </b>
        )}
        <i className="dot" style={{ left: aheadX(0), top: share(selfY, near.height) }} />
      </div>
      <svg className="w-overview" viewBox={`0 0 ${overview.width} ${overview.height}`} preserveAspectRatio="none">
        <path className="land" d={whole} />
        <rect className="behind" width={doneX} height={overview.height} />
        <rect
          className="window"
          x={(profM - near.backM) * perM}
          width={Math.max(1, nearSpanM * perM)}
          height={overview.height}
        />
        <path className="self" d={`M${doneX.toFixed(1)} 0V${overview.height}`} />
      </svg>
    </div>
  );
}
