import symbol from "/assets/icon.svg";
import { translate } from "../../i18n/translate";
import { illustrationUrl, screenPictureUrl } from "../../ui/illustrations";
import { Photo } from "../../ui/Photo";
import { routeImagePosition } from "../../world/routes/routeList";
import { LakeRide } from "./LakeRide";

/** Picture of the sign-in screen, with the program's name. A drawn lake stands in for a missing illustration. */
export function SignInPicture() {
  const picture = illustrationUrl("strecken/spiegelsee");
  return (
    <div className={`sign-in-picture${picture ? " night" : ""}`}>
      {picture ? (
        <Photo className="photo" src={picture} style={{ objectPosition: routeImagePosition("spiegelsee") }} />
      ) : (
        <LakeRide />
      )}
      <div className="sign-in-brand">
        <Photo src={screenPictureUrl("symbol") ?? symbol} width="64" height="64" sizes="4rem" />
        <p className="word-mark">Tarnwell</p>
        <p className="tagline">{translate("Drinnen fahren, draußen erleben.")}</p>
      </div>
    </div>
  );
}
