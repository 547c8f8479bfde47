import { clamp } from "../../core/numbers";
import type { BridgeSpans as Spans, RoutePath, TerrainField } from "../records";

const raisedM = 1.6;
/** More samples on the ground than this end a span. */
const gap = 3;
const margin = 3;
const shortestM = 14;

/** Where the main route runs high above the ground. */
export class BridgeSpans implements Spans {
  /** For each sample of the route: 1 raised, 0 on the ground, −1 not worked out yet. */
  readonly #under: Int8Array;
  readonly #p = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

  constructor(
    readonly route: RoutePath,
    readonly field: TerrainField,
    readonly half: number,
  ) {
    this.#under = new Int8Array(route.count).fill(-1);
  }

  isUnder(sample: number): boolean {
    if (this.#under[sample] < 0) this.#under[sample] = this.#isRaised(sample) ? 1 : 0;
    return this.#under[sample] === 1;
  }

  scan(from: number, to: number): void {
    const { ds, count } = this.route;
    const last = Math.min(count - 1, Math.ceil(to / ds));
    for (let k = Math.max(0, Math.floor(from / ds)); k <= last; k++) this.isUnder(k);
  }

  spansIn(from: number, to: number): [from: number, to: number][] {
    const { ds, count, length } = this.route;
    const first = Math.max(0, Math.floor(from / ds) - 8);
    const last = Math.min(count - 1, Math.ceil(to / ds) + 8);
    const spans: [number, number][] = [];
    for (let k = first; k <= last; k++) {
      if (!this.isUnder(k)) continue;
      // Only the first span may have begun before the window.
      const start = k <= first + gap + 1 ? this.#endOf(k, -1) : k;
      const end = this.#endOf(k, 1);
      const span: [number, number] = [clamp((start - margin) * ds, 0, length), clamp((end + margin) * ds, 0, length)];
      if (span[1] - span[0] >= shortestM && span[1] >= from && span[0] <= to) spans.push(span);
      k = end + gap + 1;
    }
    return spans;
  }

  /** Last raised sample of a run, across gaps. */
  #endOf(sample: number, way: -1 | 1): number {
    let end = sample;
    for (let step = gap + 1; step > 0; step--) {
      const next = end + way * step;
      if (next < 0 || next >= this.route.count || !this.isUnder(next)) continue;
      end = next;
      step = gap + 2;
    }
    return end;
  }

  #isRaised(sample: number): boolean {
    const { x, z, dirX, dirZ, alt } = this.route.pointAt(sample * this.route.ds, this.#p);
    const groundAt = (lateral: number) => this.field.heightAt(x - dirZ * lateral, z + dirX * lateral);
    return alt - Math.min(groundAt(0), groundAt(-this.half), groundAt(this.half)) > raisedM;
  }
}
