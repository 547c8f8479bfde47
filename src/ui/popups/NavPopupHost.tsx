import { translate } from "../../i18n/translate";
import { OnScreenKeyboard } from "./OnScreenKeyboard";
import { SelectListPopup } from "./SelectListPopup";
import { usePageFocus } from "./usePageFocus";

/** Shows the popup that navigation has opened, if any. */
export function NavPopupHost() {
  const popup = usePageFocus(({ state }) => state.popup);
  if (!popup) return null;
  return popup.kind === "select" ? (
    <SelectListPopup field={popup.el} title={popup.title || translate("Auswahl")} />
  ) : (
    <OnScreenKeyboard field={popup.el} title={popup.title || translate("Eingabe")} />
  );
}
