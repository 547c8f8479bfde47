import { roundTo } from "../../../core/numbers";
import { translateFormat } from "../../../i18n/translate";
import { hrZoneBounds, hrZoneFloors, powerZoneBounds } from "../../analysis/zones";

/** The watts of Z1 to Z7: "139 bis 188 W". */
export function powerZoneRanges(ftpW: number): string[] {
  const tops = powerZoneBounds.map((bound) => roundTo(bound * ftpW));
  return [
    ...tops.map((b, i) => translateFormat("{a} bis {b} W", { a: i === 0 ? 0 : tops[i - 1] + 1, b })),
    `> ${tops[tops.length - 1]} W`,
  ];
}

/** The heart rates of Z1 to Z5. */
export function hrZoneRanges(maxHr: number): string[] {
  return hrZoneFloors.map((floor, i) => {
    const b = i < hrZoneBounds.length ? roundTo(hrZoneBounds[i] * maxHr) - 1 : maxHr;
    return translateFormat("{a} bis {b}", { a: roundTo(floor * maxHr), b });
  });
}
