import type { MouseEvent } from "react";
import { formatElapsed, formatNumber } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import { routeImageUrl } from "../../ui/illustrations";
import { Photo } from "../../ui/Photo";
import { scrollBehavior } from "../../ui/reducedMotion";
import type { RouteEntry } from "../../world/records";
import { routePathFor } from "../../world/routes/catalog";
import { routeImagePosition } from "../../world/routes/routeList";
import { RouteProfile } from "../view/RouteProfile";
import { DifficultyBadge } from "./DifficultyBadge";
import { themeGradient, themeName } from "./routeFacts";
import { RouteMiniMap } from "./RouteMiniMap";

interface Props {
  route: RouteEntry;
  place: number;
  isChosen: boolean;
  bestS: number | undefined;
  onChoose: () => void;
}

const inSight = 4;

export function RouteCard({ route, place, isChosen, bestS, onChoose }: Props) {
  const path = routePathFor(route);
  const picture = routeImageUrl(route.id);
  const choose = ({ currentTarget: card, detail: presses, nativeEvent }: MouseEvent<HTMLElement>) => {
    // The second press of a double click would choose the card that has moved there.
    if (presses > 1) return;
    onChoose();
    // Where the cards stand in a row, a mouse without a sideways wheel has no other way to the next ones.
    const row = card.parentElement;
    if (!row || (nativeEvent as PointerEvent).pointerType !== "mouse") return;
    row.scrollTo({ left: card.offsetLeft - (row.clientWidth - card.offsetWidth) / 2, behavior: scrollBehavior() });
  };
  return (
    <button
      type="button"
      className="rs-card"
      aria-pressed={isChosen}
      data-autofocus={isChosen || undefined}
      onClick={choose}
    >
      <span className="rs-picture night" style={{ background: themeGradient(route) }}>
        {picture && (
          <Photo
            src={picture}
            sizes="(width < 700px) 15rem, (width < 1100px) 37vw, 20vw"
            loading={place < inSight ? "eager" : "lazy"}
            fetchPriority={place === 0 ? "high" : undefined}
            style={{ objectPosition: routeImagePosition(route.id) }}
          />
        )}
        <RouteMiniMap path={path} />
        <span className="rs-land">{themeName(route)}</span>
        {isChosen && (
          <svg className="rs-check" viewBox="0 0 24 24" aria-hidden="true">
            <path d="M5 12.5l4.5 4.5L19 7.5" />
          </svg>
        )}
      </span>
      <span className="rs-text">
        <b>{route.name()}</b>
        <span className="rs-blurb">{route.blurb()}</span>
        <span className="rs-facts">
          <span>{formatNumber(path.length / 1000, 1)} km</span>
          <span>{translateFormat("{hm} Hm", { hm: formatNumber(path.ascentM) })}</span>
          <DifficultyBadge path={path} />
          {!route.loop && <span>{translate("Bergauf")}</span>}
        </span>
      </span>
      <RouteProfile route={route} laps={1} width={200} height={40} />
      <span className={`rs-best${bestS === undefined ? "" : " has-time"}`}>
        {bestS === undefined ? (
          translate("Noch keine Bestzeit")
        ) : (
          <>
            <BestTimeIcon />
            {translateFormat("Bestzeit {t}", { t: formatElapsed(bestS) })}
          </>
        )}
      </span>
    </button>
  );
}

const BestTimeIcon = () => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path d="M7 4h10v6a5 5 0 0 1-10 0zM7 6H4c0 3 1 5 3.5 5M17 6h3c0 3-1 5-3.5 5M12 15v4M8 20h8" />
  </svg>
);
