import { defaultSettings } from "../../../core/settings";
import { translateFormat } from "../../../i18n/translate";
import { useSettings } from "../../../ui/useSettings";

/** Who has never said or measured what they can hold finds out here that all watts are only a guess. */
export function AssumedFtp() {
  const { ftpW } = useSettings();
  if (ftpW !== defaultSettings.ftpW) return null;
  return (
    <p className="note">
      {translateFormat("Die Wattzahlen gehen von einer FTP von {w} W aus, dem Startwert für alle. Deine eigene misst ein FTP-Test, oder du trägst sie im Training unter „Deine Werte“ ein.", { w: ftpW })}
    </p>
  );
}
