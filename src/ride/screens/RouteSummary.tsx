import { formatElapsed } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { routeImageUrl } from "../../ui/illustrations";
import { Photo } from "../../ui/Photo";
import { StatValue } from "../../ui/StatValue";
import type { RouteEntry } from "../../world/records";
import { routePathFor } from "../../world/routes/catalog";
import { rideAscent, rideKm } from "../../world/routes/routeFigures";
import { routeImagePosition } from "../../world/routes/routeList";
import { RouteProfile } from "../view/RouteProfile";
import { CourseMarkList } from "./CourseMarkList";
import { DifficultyBadge } from "./DifficultyBadge";
import { themeName } from "./routeFacts";

interface Props {
  route: RouteEntry;
  laps: number;
  bestS: number | undefined;
}

export function RouteSummary({ route, laps, bestS }: Props) {
  const picture = routeImageUrl(route.id);
  return (
    <article className="card rs-summary">
      {picture && (
        <Photo
          src={picture}
          sizes="(width < 700px) 15rem, (width < 1100px) 92vw, 30vw"
          style={{ objectPosition: routeImagePosition(route.id) }}
        />
      )}
      <h2>{route.name()}</h2>
      <p className="rs-tags">
        <span>{themeName(route)}</span>
        <DifficultyBadge path={routePathFor(route)} />
        <span>
          {!route.loop
            ? translate("Bergauf")
            : laps > 1
              ? translateFormat("{n} Runden", { n: laps })
              : translate("Rundkurs")}
        </span>
      </p>
      <div className="stats">
        <StatValue label={translate("Länge")} value={rideKm(route, laps)} unit="km" />
        <StatValue label={translate("Anstieg")} value={rideAscent(route, laps)} unit={translate("Hm")} />
        <StatValue
          label={translate("Bestzeit")}
          value={bestS === undefined ? translate("Keine") : formatElapsed(bestS)}
        />
      </div>
      <RouteProfile route={route} laps={laps} width={400} height={80} />
      <CourseMarkList route={route} />
    </article>
  );
}
