import { approach } from "../../core/easing";
import { clamp } from "../../core/numbers";
import type { PeerRow } from "../../online/groups/protocol/messages";
import type { RiderSnapshot, RiderSource, RoutePath } from "../../world/records";
import { Spring } from "../../world/view/camera/spring";
import { wrapGap } from "./loopGaps";
import { emptySnapshot } from "./selfRider";

/** The roads that somebody far away may be on, by the code of their side road; −1 is the main one. */
export interface RemoteWorld {
  loop: boolean;
  lengthOf: (code: number) => number;
  pathOf: (code: number) => RoutePath | undefined;
  /** Turns a distance into the one on the main road; null on the side road itself. */
  mainOf: (code: number, distM: number) => number | null;
}

/** What the rider told last, and when it was true. */
interface Known {
  d: number;
  l: number;
  v: number;
  accelMs2: number;
  atS: number;
}

const staleS = 5;
const predictedS = 3;
const acceleratesS = 0.5;
const usualAgeS = 0.25;
const jumpM = 60;
const swingsInPerS = 4;
const standsMs = 0.5;

/**
 * A rider on another machine, who is heard of four times a second. In between, their way is predicted, and errors are
 * corrected softly.
 */
export class RemoteRider implements RiderSource {
  readonly kind = "remote";
  readonly snapshot: RiderSnapshot = Object.assign(emptySnapshot(), { visible: false });
  /** Where the rider is, whatever the picture shows. */
  readonly ridden = { distM: 0, lateralM: 0 };
  /** How far from `ridden` the picture shows the rider, so that riders at one spot don't stand in each other. */
  readonly room = { besideM: 0, behindM: 0 };
  readonly #along = new Spring();
  readonly #across = new Spring();
  /** Seconds since the rider last moved. */
  stoodS = 0;
  readonly cameS: number;
  /** When the rider last told where they were, or came. */
  toldS: number;
  /** When news of the rider last came in. Old news doesn't count, since the service repeats what it has heard. */
  #heardS = -Infinity;
  #j = -1;
  #known: Known | null = null;
  #last: PeerRow | null = null;
  #offM = 0;

  constructor(
    readonly id: string,
    readonly name: string,
    private readonly world: RemoteWorld,
    private readonly nowS: () => number = () => performance.now() / 1000,
  ) {
    this.cameS = this.toldS = nowS();
  }

  /** How far the rider is still ahead of the predicted place, since an error is corrected little by little. */
  get correctionM(): number {
    return this.#offM;
  }

  /**
   * Distance in the lap along the main road, null on a side road. After a side road, riders who are side by side have
   * ridden different distances.
   */
  get mainM(): number | null {
    return this.world.mainOf(this.#j, this.ridden.distM);
  }

  push(row: PeerRow, ageS = usualAgeS): void {
    const now = this.nowS();
    if (!(ageS > staleS)) this.#heardS = now;
    if (now - ageS > this.toldS) this.toldS = now - ageS;
    const [last, before, { snapshot }] = [this.#last, this.#known, this];
    this.#last = row;
    // Somebody who stands sends the same row again. It changes nothing, unless they come back into sight after a
    // silence.
    if (
      last &&
      before &&
      snapshot.visible &&
      last.d === row.d &&
      last.l === row.l &&
      last.v === row.v &&
      last.j === row.j
    )
      return;
    const isNew = !before || row.j !== this.#j || !snapshot.visible;
    const shownM = isNew ? 0 : this.predict(now) + this.#offM;
    this.#j = row.j;
    const atS = now - clamp(Number.isNaN(ageS) ? usualAgeS : ageS, 0, 2);
    const spanS = before && !isNew ? atS - before.atS : 0;
    this.#known = {
      d: row.d,
      l: row.l,
      v: row.v,
      atS,
      accelMs2: before && spanS >= 0.15 ? clamp((row.v - before.v) / spanS, -4, 4) : 0,
    };
    snapshot.speedMs = row.v;
    snapshot.cadenceRpm = row.c;
    snapshot.powerW = row.p;
    snapshot.path = this.world.pathOf(row.j);
    const predictedM = this.predict(now);
    const offM = isNew ? 0 : wrapGap(predictedM, shownM, this.world.lengthOf(row.j), this.world.loop);
    const jumps = isNew || Math.abs(offM) > jumpM;
    this.#offM = jumps ? 0 : offM;
    if (jumps) {
      this.ridden.distM = this.wrap(predictedM);
      this.ridden.lateralM = row.l;
      this.#along.set(this.ridden.distM - this.room.behindM, row.v);
      this.#across.set(row.l + this.room.besideM);
      this.#glide(0);
    }
    snapshot.visible = true;
  }

  update(stepS: number): RiderSnapshot {
    const [known, { snapshot }] = [this.#known, this];
    if (!known) return snapshot;
    const now = this.nowS();
    if (now - this.#heardS > staleS) {
      snapshot.visible = false;
      return snapshot;
    }
    if (stepS >= 0) {
      const size = Math.abs(this.#offM);
      const most = (0.6 + 0.1 * Math.abs(known.v) + Math.max(0, size - 2) / 0.5) * stepS;
      this.#offM -= Math.sign(this.#offM) * Math.min(size * (1 - Math.exp(-stepS / 0.5)), most);
    }
    // After `predictedS` without news, the rider isn't taken any further. Then the legs stop too: nobody pedals on the
    // spot.
    if (now - known.atS > predictedS) snapshot.speedMs = snapshot.cadenceRpm = 0;
    this.stoodS = snapshot.speedMs < standsMs ? this.stoodS + Math.max(0, stepS) : 0;
    const { ridden } = this;
    ridden.distM = this.wrap(this.predict(now) + this.#offM);
    ridden.lateralM = approach(ridden.lateralM, known.l, stepS, 0.25);
    this.#glide(Math.max(0, stepS));
    return snapshot;
  }

  /**
   * Moves the picture of the rider towards the computed place, like a spring. Rows come early and late, and nobody
   * should surge four times a second.
   */
  #glide(stepS: number): void {
    const { ridden, room, snapshot } = this;
    const along = this.#along;
    const awayM = wrapGap(along.value, ridden.distM - room.behindM, this.world.lengthOf(this.#j), this.world.loop);
    snapshot.distM = this.wrap(along.follow(along.value + awayM, snapshot.speedMs, swingsInPerS, stepS));
    snapshot.lateralM = this.#across.follow(ridden.lateralM + room.besideM, 0, swingsInPerS, stepS);
  }

  /** Predicted distance, not wrapped into a lap. */
  predict(nowS: number): number {
    const known = this.#known;
    if (!known) return 0;
    const afterS = clamp(nowS - known.atS, 0, predictedS);
    const changesS = Math.min(afterS, acceleratesS);
    const endMs = Math.max(0, known.v + known.accelMs2 * changesS);
    return known.d + ((known.v + endMs) / 2) * changesS + endMs * (afterS - changesS);
  }

  wrap(distM: number): number {
    const lapM = this.world.lengthOf(this.#j);
    return this.world.loop && lapM > 0 ? ((distM % lapM) + lapM) % lapM : distM;
  }
}
