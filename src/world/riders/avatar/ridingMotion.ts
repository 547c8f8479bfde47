import { clamp, finiteOr } from "../../../core/numbers";
import type { AvatarPose } from "../../records";
import type { SimplePose } from "../figure/simplePose";
import { nameHash } from "../namePicks";
import { Glances } from "./glances";
import { effortOf, standsUp } from "./pedalling";

/** How a rider sits, works and looks right now. */
export interface RidingPose extends SimplePose {
  speedMs: number;
  /** How far the bike rocks below somebody who stands, in radians. */
  rockRad: number;
  /** How far the chest is filled, 0 to 1. */
  breath: number;
  headYaw: number;
  headPitch: number;
}

/** Moves a rider from frame to frame: cranks and wheels turn, they stand up and sit down, breathe and look about. */
export class RidingMotion {
  readonly pose: RidingPose;
  readonly #glances: Glances | undefined;
  #isStanding = false;
  /** Seconds since the start. */
  timeS = 0;
  #breathRad = 0;

  constructor(name: string, looksAbout: boolean) {
    const hash = nameHash(name);
    if (looksAbout) this.#glances = new Glances(hash);
    this.pose = {
      // A group of riders doesn't pedal in step.
      crankRad: (hash % 6000) / 1000,
      wheelRad: 0,
      steerRad: 0,
      stand: 0,
      effort: 0,
      swayRad: 0,
      drops: 0,
      tuck: 0,
      speedMs: 0,
      rockRad: 0,
      breath: 0,
      headYaw: 0,
      headPitch: 0,
    };
  }

  advance(
    {
      barRad = 0,
      cadenceRpm,
      speedMs,
      powerW,
      crankRad,
      wheelRad,
      standing,
      drops = 0,
      tuck = 0,
      headRad = 0,
    }: AvatarPose,
    bike: { readonly wheelRadius: number },
    stepS: number,
  ): void {
    const { pose } = this;
    pose.speedMs = speedMs;
    pose.steerRad = -barRad;
    pose.crankRad = finiteOr(crankRad, pose.crankRad + (cadenceRpm / 60) * 2 * Math.PI * stepS);
    pose.wheelRad = finiteOr(wheelRad, pose.wheelRad + (speedMs / bike.wheelRadius) * stepS);

    pose.effort += (effortOf(finiteOr(powerW, 150), cadenceRpm) - pose.effort) * Math.min(1, 2 * stepS);
    this.#isStanding = standing ?? standsUp(this.#isStanding, finiteOr(powerW, 0), cadenceRpm);
    pose.stand += ((this.#isStanding ? 1 : 0) - pose.stand) * Math.min(1, 3 * stepS);
    const { stand, effort } = pose;
    pose.rockRad = 0.09 * stand * Math.sin(pose.crankRad);
    // The body stays upright while the bike rocks.
    pose.swayRad = ((cadenceRpm > 5 ? 0.012 : 0) + 0.03 * effort) * Math.sin(pose.crankRad) - 0.9 * pose.rockRad;
    pose.drops = clamp(drops, 0, 1) * (1 - stand);
    pose.tuck = clamp(tuck, 0, 1) * (1 - stand);

    this.timeS += stepS;
    this.#breathRad += stepS * 2 * Math.PI * (0.25 + 0.35 * effort);
    pose.breath = (0.6 + 0.4 * effort) * (0.5 - 0.5 * Math.cos(this.#breathRad));
    pose.headYaw = headRad;
    if (!this.#glances) return;
    this.#glances.advance(this);
    pose.headYaw += this.#glances.yaw;
    pose.headPitch = this.#glances.pitch;
  }
}
