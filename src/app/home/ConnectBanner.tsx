import { isNative } from "../../core/platform";
import { translate } from "../../i18n/translate";
import { ArrowIcon, LinkIcon } from "./icons";

/**
 * Asks riders to connect a trainer. Without one there is little to ride, so this stands above the cards of the home
 * screen.
 */
export const ConnectBanner = ({ onPress }: { onPress: () => void }) => (
  <button type="button" className="banner connect-banner" onClick={onPress}>
    <LinkIcon />
    <span className="connect-text">
      <b>{translate("Verbinde dein Rad")}</b>
      <span>
        {translate(
          isNative()
            ? "Trainer, Controller und Pulsgurt einmal verbinden. Danach verbindet sich die App von selbst."
            : "Trainer, Controller und Pulsgurt verbinden, dann kann es losgehen.",
        )}
      </span>
    </span>
    <span className="feature-action">
      <span>{translate("Geräte verbinden")}</span>
      <ArrowIcon />
    </span>
  </button>
);
