import { roundTo } from "../../core/numbers";

export const intervalPassRatio = 0.9;

export interface IntervalResult {
  ok: boolean;
  avgW: number;
}

/** Was a hard section ridden as planned? */
export class IntervalCheck {
  /** In watt seconds, as `sumT`. */
  sumW = 0;
  sumT = 0;
  fedS = 0;
  /** Some of it had no target: then the FTP is the measure. */
  free = false;

  feed(dtS: number, powerW: number, targetW: number | null): void {
    if (!(dtS > 0 && dtS <= 2) || !Number.isFinite(powerW)) return;
    this.fedS += dtS;
    this.sumW += Math.max(0, powerW) * dtS;
    if (targetW === null || !Number.isFinite(targetW)) this.free = true;
    else this.sumT += Math.max(0, targetW) * dtS;
  }

  /** Null when there was too little to judge. Begins anew in any case. */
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
