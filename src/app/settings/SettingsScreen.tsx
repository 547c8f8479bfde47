import { translate } from "../../i18n/translate";
import { AppBackdrop } from "../../ui/AppBackdrop";
import { TopBar } from "../../ui/TopBar";

export function SettingsScreen({ onExit }: { onExit: () => void }) {
  return (
    <div className="app settings">
      <AppBackdrop />
      <TopBar title={translate("Einstellungen")} onBack={onExit} />
    </div>
  );
}
