import { translate } from "../../i18n/translate";
import { Hills } from "../../ui/Hills";
import { screenPictureUrl } from "../../ui/illustrations";
import { Photo } from "../../ui/Photo";
import { ArrowIcon } from "./icons";

/** The large card that leads to the ride world. Keys and controllers begin on it. */
export function Hero({ onPress }: { onPress: () => void }) {
  const picture = screenPictureUrl("radwelt");
  return (
    <button type="button" className={`feature home-hero${picture ? "" : " no-img"}`} data-autofocus onClick={onPress}>
      {picture ? (
        <Photo src={picture} fetchPriority="high" sizes="(width >= 900px) 60vw, (width >= 700px) 100vw, 20rem" />
      ) : (
        <Hills />
      )}
      <span className="feature-text night">
        <span className="kicker">{translate("Radwelt")}</span>
        <b>{translate("Strecken und freie Fahrt")}</b>
        <span>{translate("Fahre durch eine offene Welt mit Steigungen, Sammelobjekten und deinem Geist.")}</span>
        <span className="btn primary">
          {translate("Losfahren")}
          <ArrowIcon />
        </span>
      </span>
    </button>
  );
}
