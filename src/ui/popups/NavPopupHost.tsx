import { useSyncExternalStore } from "react";
import { translate } from "../../i18n/translate";
import { currentNavPopup, onNavPopupChange } from "../navigation/popupState";
import { OnScreenKeyboard } from "./OnScreenKeyboard";
import { SelectListPopup } from "./SelectListPopup";

/** Shows the popup that navigation has opened, if any. */
export function NavPopupHost() {
  const popup = useSyncExternalStore(onNavPopupChange, currentNavPopup);
  if (!popup) return null;
  return popup.kind === "select"
    ? <SelectListPopup field={popup.el} title={popup.title || translate("Auswahl")} />
    : <OnScreenKeyboard field={popup.el} title={popup.title || translate("Eingabe")} />;
}
