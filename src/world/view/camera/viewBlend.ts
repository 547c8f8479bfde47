import { lerp, smoothUnit } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { distance, setVec, vec, type CameraPose, type Vec } from "./cameraRecords";
import { wrapAngle } from "./spring";

/** Leads the camera from one view to the next, around the rider and not through them. */
export class ViewBlend {
  /** Share of the way to the next view, 0 to 1. */
  progress = 1;
  #lastsS = 0.9;
  readonly #fromPos = vec();
  readonly #fromLook = vec();
  #isAround = false;
  #span: number | undefined;

  start(from: CameraPose, rider: Vec, lastRider: Vec, goal: Vec): void {
    setVec(this.#fromPos, from.pos.x - lastRider.x, from.pos.y - lastRider.y, from.pos.z - lastRider.z);
    setVec(this.#fromLook, from.look.x - lastRider.x, from.look.y - lastRider.y, from.look.z - lastRider.z);
    this.progress = 0;
    this.#lastsS = clamp(0.5 + distance(from.pos, goal) / 12, 0.9, 2);
    this.#isAround =
      Math.hypot(this.#fromPos.x, this.#fromPos.z) > 1.5 && Math.hypot(goal.x - rider.x, goal.z - rider.z) > 1.5;
    this.#span = undefined;
  }

  skip(): void {
    this.progress = 1;
  }

  /** Moves the new view's pose back towards the old one, by less in each frame. */
  apply({ pos, look }: CameraPose, rider: Vec, dt: number): void {
    this.progress = Math.min(1, this.progress + dt / this.#lastsS);
    const share = smoothUnit(this.progress);
    const [from, toX, toZ] = [this.#fromPos, pos.x - rider.x, pos.z - rider.z];
    if (this.#isAround) {
      const start = Math.atan2(from.x, from.z);
      const step = wrapAngle(Math.atan2(toX, toZ) - start);
      // The way around the rider never flips to the other side while both its ends move.
      this.#span = this.#span === undefined ? step : this.#span + wrapAngle(step - this.#span);
      const angle = start + this.#span * share;
      const radius = lerp(Math.hypot(from.x, from.z), Math.hypot(toX, toZ), share);
      pos.x = rider.x + Math.sin(angle) * radius;
      pos.z = rider.z + Math.cos(angle) * radius;
    } else {
      pos.x = rider.x + lerp(from.x, toX, share);
      pos.z = rider.z + lerp(from.z, toZ, share);
    }
    pos.y = rider.y + lerp(from.y, pos.y - rider.y, share);
    look.x = rider.x + lerp(this.#fromLook.x, look.x - rider.x, share);
    look.y = rider.y + lerp(this.#fromLook.y, look.y - rider.y, share);
    look.z = rider.z + lerp(this.#fromLook.z, look.z - rider.z, share);
  }
}
