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
  /** As far along the main road; null on the side road itself. */
  mainOf: (code: number, distM: number) => number | null;
}

/** What was known last, and when it was true. */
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

/** A rider on another machine, who is heard of four times a second. In between, the way goes on as it must have; what was wrong is made up for softly. */
export class RemoteRider implements RiderSource {
  readonly kind = "remote";
  readonly snapshot: RiderSnapshot = Object.assign(emptySnapshot(), { visible: false });
  /** Where the rider is, whatever the picture shows. */
  readonly ridden = { distM: 0, lateralM: 0 };
  /** How far from there the picture shows them, so that nobody stands in anybody else. */
  readonly room = { besideM: 0, behindM: 0 };
  readonly #along = new Spring();
  readonly #across = new Spring();
  /** Since the rider last moved. */
  stoodS = 0;
  readonly cameS: number;
  /** When the rider last told where they were, or came. */
  toldS: number;
  /** When somebody last told it: the service repeats what it has heard. */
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

  /** Between what is shown and what is predicted. */
  get correctionM(): number {
    return this.#offM;
  }

  /** In the lap, along the main road: after a side road, ways of different length lie behind riders who are side by side. */
  get mainM(): number | null {
    return this.world.mainOf(this.#j, this.ridden.distM);
  }

  push(row: PeerRow, ageS = usualAgeS): void {
    const now = this.nowS();
    if (!(ageS > staleS)) this.#heardS = now;
    if (now - ageS > this.toldS) this.toldS = now - ageS;
    const [last, before, { snapshot }] = [this.#last, this.#known, this];
    this.#last = row;
    // Whoever stands says the same again, and must still come back into sight after a silence.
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
    // Unheard of for so long, the rider isn't taken any further: nobody pedals on the spot.
    if (now - known.atS > predictedS) snapshot.speedMs = snapshot.cadenceRpm = 0;
    this.stoodS = snapshot.speedMs < standsMs ? this.stoodS + Math.max(0, stepS) : 0;
    const { ridden } = this;
    ridden.distM = this.wrap(this.predict(now) + this.#offM);
    ridden.lateralM = approach(ridden.lateralM, known.l, stepS, 0.25);
    this.#glide(Math.max(0, stepS));
    return snapshot;
  }

  /** Rows come early and late, and nobody may surge four times a second: the picture keeps its speed and swings in. */
  #glide(stepS: number): void {
    const { ridden, room, snapshot } = this;
    const along = this.#along;
    const awayM = wrapGap(along.value, ridden.distM - room.behindM, this.world.lengthOf(this.#j), this.world.loop);
    snapshot.distM = this.wrap(along.follow(along.value + awayM, snapshot.speedMs, swingsInPerS, stepS));
    snapshot.lateralM = this.#across.follow(ridden.lateralM + room.besideM, 0, swingsInPerS, stepS);
  }

  /** Not wrapped into a lap. */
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
