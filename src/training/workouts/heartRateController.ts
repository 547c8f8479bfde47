import { clamp, roundTo } from "../../core/numbers";
import { translate, type TextKey } from "../../i18n/translate";
import { hrZoneBounds, hrZoneFloors } from "../analysis/zones";

export interface HrControlConfig {
  targetBpm: number;
  ftpW: number;
  maxHr: number;
  /** Shares of the FTP: the least power, the most, and that at the end of the warm-up. */
  minFrac: number;
  maxFrac: number;
  startFrac: number;
  warmupS: number;
  deadbandBpm: number;
  /** Watts for each bpm by which the pulse is outside the dead band around its target. */
  kp: number;
  /** Watts for each second and bpm outside the dead band. */
  ki: number;
  /** Fastest change of the power, in watts per second: a heart answers slowly. */
  maxRateWs: number;
  lostAfterS: number;
}

export const hrControlDefaults = {
  minFrac: 0.5,
  maxFrac: 1.1,
  startFrac: 0.6,
  warmupS: 300,
  deadbandBpm: 2,
  kp: 0.8,
  ki: 0.015,
  maxRateWs: 0.5,
  lostAfterS: 10,
} as const satisfies Partial<HrControlConfig>;

export type HrControlState = "warmup" | "control" | "noSignal" | "overMax";

const stateTexts: Record<HrControlState, TextKey> = {
  warmup: "Aufwärmen",
  control: "Regelt auf Zielpuls",
  noSignal: "Kein Puls: Leistung abgesenkt",
  overMax: "Puls zu hoch: Leistung abgesenkt",
};

export const hrStateText = (state: HrControlState): string => translate(stateTexts[state]);

/** Adjusts the power until the heart rate is at its target. */
export class HeartRateController {
  readonly cfg: HrControlConfig;
  watts: number;
  state: HrControlState = "warmup";
  elapsedS = 0;
  /** Sum of how far the pulse was outside the dead band, in bpm·s. */
  integral = 0;
  /** The power from which control began. */
  base: number;
  sinceHrS = 0;

  constructor(config: Partial<HrControlConfig> & Pick<HrControlConfig, "targetBpm" | "ftpW" | "maxHr">) {
    this.cfg = { ...hrControlDefaults, ...config };
    this.watts = this.base = this.minW;
  }

  get minW(): number {
    return roundTo(this.cfg.ftpW * this.cfg.minFrac);
  }
  get maxW(): number {
    return roundTo(this.cfg.ftpW * this.cfg.maxFrac);
  }

  setTarget(bpm: number): void {
    this.cfg.targetBpm = clamp(roundTo(bpm), 60, Math.max(61, this.cfg.maxHr - 1));
  }

  startControl(): void {
    this.state = "control";
    this.base = this.watts;
    this.integral = 0;
  }

  /** Returns the new power in watts, not rounded. */
  update(dtS: number, heartRateBpm: number | null): number {
    if (!(dtS > 0)) return this.watts;
    const { maxHr, lostAfterS } = this.cfg;
    const bpm = heartRateBpm !== null && heartRateBpm > 0 ? heartRateBpm : null;
    this.elapsedS += dtS;
    this.sinceHrS = bpm === null ? this.sinceHrS + dtS : 0;

    if (bpm !== null && bpm >= maxHr) return this.#ease("overMax");
    if (this.state === "overMax") {
      if (bpm === null || bpm >= maxHr - 5) return this.watts;
      this.startControl();
    }
    if (this.sinceHrS >= lostAfterS) return this.#ease("noSignal");
    if (this.state === "noSignal") {
      if (bpm === null) return this.watts;
      this.startControl();
    }
    if (this.state === "warmup") return this.#warmUp(bpm);
    return bpm === null ? this.watts : this.#control(dtS, bpm);
  }

  #ease(state: HrControlState): number {
    this.state = state;
    this.integral = 0;
    return (this.watts = this.minW);
  }

  #warmUp(bpm: number | null): number {
    const { ftpW, startFrac, warmupS, targetBpm, deadbandBpm } = this.cfg;
    const done = Math.min(1, this.elapsedS / warmupS);
    this.watts = roundTo(this.minW + (ftpW * startFrac - this.minW) * done);
    if (done === 1 || (bpm !== null && bpm >= targetBpm - deadbandBpm)) this.startControl();
    return this.watts;
  }

  #control(dtS: number, bpm: number): number {
    const { targetBpm, deadbandBpm, kp, ki, maxRateWs } = this.cfg;
    const { minW, maxW } = this;
    const error = targetBpm - bpm;
    const beyond = Math.sign(error) * Math.max(0, Math.abs(error) - deadbandBpm);
    const most = (maxW - minW) / ki;
    this.integral = clamp(this.integral + beyond * dtS, -most, most);
    const wanted = clamp(this.base + kp * beyond + ki * this.integral, minW, maxW);
    const step = maxRateWs * dtS;
    return (this.watts = clamp(this.watts + clamp(wanted - this.watts, -step, step), minW, maxW));
  }
}

/** The middle of a heart rate zone. */
export function hrZoneMidBpm(zone: number, maxHr: number): number {
  return roundTo((((hrZoneFloors[zone] ?? 0.6) + (hrZoneBounds[zone] ?? 1)) / 2) * maxHr);
}
