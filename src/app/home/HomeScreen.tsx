import { translate } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import type { ScreenId } from "../screenIds";

interface Props { go: (screen: ScreenId) => void; onEvents?: () => void }

export function HomeScreen({ go, onEvents }: Props) {
  return (
    <div className="app home">
      <AppBackdrop />
      <h1>Tarnwell</h1>
      <button type="button" className="btn" data-autofocus onClick={() => go("ride")}>{translate("Radwelt")}</button>
      <button type="button" className="btn" onClick={() => onEvents?.()}>{translate("Ausfahrten")}</button>
      <button type="button" className="btn" onClick={() => go("settings")}>{translate("Einstellungen")}</button>
    </div>
  );
}
