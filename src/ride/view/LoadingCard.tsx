import { translate } from "../../i18n/translate";
import { routeImagePosition, routeImageUrl } from "../../ui/illustrations";
import { Photo } from "../../ui/Photo";
import type { RouteEntry } from "../../world/records";
import { RouteProfile } from "./RouteProfile";

/** Something to look forward to while the world is being built. */
export function LoadingCard({ def, progress }: { def: RouteEntry; progress: number }) {
  const picture = routeImageUrl(def.id);
  const percent = Math.round(progress * 100);
  return (
    <div className="w-overlay rx-loading night" role="status">
      {picture
        ? <Photo src={picture} sizes="max(100vw, 229vh)" style={{ objectPosition: routeImagePosition(def.id) }} />
        : <RouteProfile route={def} laps={1} width={400} height={80} />}
      <div className="rx-loading-text">
        <h1>{def.name()}</h1>
        <p>{def.blurb()}</p>
        <div className="rx-progress" role="progressbar" aria-valuenow={percent} aria-label={translate("Welt wird aufgebaut ...")}>
          <i style={{ transform: `scaleX(${percent / 100})` }} />
        </div>
        <p className="rx-quiet">{translate("Welt wird aufgebaut ...")}</p>
      </div>
    </div>
  );
}
