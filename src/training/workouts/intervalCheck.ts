import { roundTo } from "../../core/numbers";

export const intervalPassRatio = 0.9;

export interface IntervalResult {
  ok: boolean;
  avgW: number;
}

/** Judges whether a hard section was ridden as planned. */
export class IntervalCheck {
  /** Work that was done, in watt seconds. `sumT` is the work that was asked for. */
  sumW = 0;
  sumT = 0;
  fedS = 0;
  /** Whether a part of the section had no target: then the whole section is measured by the FTP. */
  free = false;

  feed(dtS: number, powerW: number, targetW: number | null): void {
    if (!(dtS > 0 && dtS <= 2) || !Number.isFinite(powerW)) return;
    this.fedS += dtS;
    this.sumW += Math.max(0, powerW) * dtS;
    if (targetW === null || !Number.isFinite(targetW)) this.free = true;
    else this.sumT += Math.max(0, targetW) * dtS;
  }

  /** Judges the section, and begins anew. Null when there was too little to judge. */
  close(ftpW: number): IntervalResult | null {
    const { sumW, sumT, fedS, free } = this;
    this.sumW = this.sumT = this.fedS = 0;
    this.free = false;
    const measureW = free ? Math.max(1, ftpW) : sumT / fedS;
    if (fedS < 5 || !(measureW > 0)) return null;
    const avgW = sumW / fedS;
    return { ok: avgW >= measureW * intervalPassRatio, avgW: roundTo(avgW) };
  }
}
