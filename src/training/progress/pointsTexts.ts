import { formatNumber } from "../../i18n/format";
import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import type { PointsKey } from "./points";

const partNames: Readonly<Record<PointsKey, TextKey>> = {
  km: "Kilometer",
  seg: "Wertungen",
  segBest: "Bestzeiten",
  jersey: "Trikots",
  route: "Ziel erreicht",
  event: "Event beendet",
  workout: "Workout beendet",
  ftp: "FTP-Test",
};

export const pointsPartName = (key: PointsKey): string => translate(partNames[key]);
export const plusPoints = (points: number): string => translateFormat("+{n} Punkte", { n: formatNumber(points) });
