import symbol from "/assets/icon.svg";
import { translate } from "../../i18n/translate";
import { illustrationUrl, routeImagePosition, screenPictureUrl } from "../../ui/illustrations";
import { LakeRide } from "./LakeRide";

/** What the program is about, before a word is read. */
export function SignInPicture() {
  const picture = illustrationUrl("strecken/spiegelsee");
  return (
    <div className={`sign-in-picture${picture ? " night" : ""}`}>
      {picture ? <img className="photo" src={picture} alt="" style={{ objectPosition: routeImagePosition("spiegelsee") }} /> : <LakeRide />}
      <div className="sign-in-brand">
        <img src={screenPictureUrl("symbol") ?? symbol} alt="" width="64" height="64" />
        <p className="word-mark">Tarnwell</p>
        <p className="tagline">{translate("Drinnen fahren, draußen erleben.")}</p>
      </div>
    </div>
  );
}
