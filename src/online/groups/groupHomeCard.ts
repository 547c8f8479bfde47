import { translate } from "../../i18n/translate";
import picture from "./groupRides.svg";

/** The home screen's way to the group rides, with what comes next there. */
export function groupHomeCard() {
  return { id: "groups" as const, title: translate("Gruppenfahrten"), sub: translate("Mit Freunden verabreden"), img: picture };
}
