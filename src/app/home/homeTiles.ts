import { groupHomeCard } from "../../online/groups/groupHomeCard";
import { translate } from "../../i18n/translate";
import { illustrationUrl, screenPictureUrl } from "../../ui/illustrations";
import type { ScreenId } from "../screenIds";
import devicesArt from "./art/devices.svg";
import gamesArt from "./art/games.svg";
import historyArt from "./art/history.svg";

/** A small tile that leads from the home screen to another screen. */
export interface HomeTileEntry {
  id: ScreenId;
  title: string;
  sub: string;
  img: string;
}

export const withIllustration = (entry: HomeTileEntry, picture: string | undefined): HomeTileEntry =>
  picture ? { ...entry, img: picture } : entry;

/** Picture of the ride history, or a drawing where it is missing. */
export const historyPicture = (): string => screenPictureUrl("verlauf") ?? historyArt;

/** Small tiles of the home screen. `illustration` finds the address of a picture by its name. */
export function homeTiles({
  withHistory,
  illustration = illustrationUrl,
}: {
  withHistory: boolean;
  illustration?: typeof illustrationUrl;
}): HomeTileEntry[] {
  const settingsPicture = illustration("home/einstellungen");
  const tiles: (HomeTileEntry | false | undefined)[] = [
    withIllustration(groupHomeCard(), illustration("home/gruppenfahrten")),
    withHistory && {
      id: "history",
      title: translate("Verlauf"),
      sub: translate("Fahrten und Bestwerte"),
      img: historyPicture(),
    },
    {
      id: "games",
      title: translate("Minispiele"),
      sub: translate("Kurze Spiele für zwischendurch"),
      img: screenPictureUrl("minispiele") ?? gamesArt,
    },
    {
      id: "devices",
      title: translate("Geräte"),
      sub: translate("Verbinden und testen"),
      img: screenPictureUrl("geraete") ?? devicesArt,
    },
    settingsPicture !== undefined && {
      id: "settings",
      title: translate("Einstellungen"),
      sub: translate("Fahrer, Anzeige und Klang"),
      img: settingsPicture,
    },
  ];
  return tiles.filter((tile) => !!tile);
}
