import type { Place } from "../../records";
import type { SectionPlacer } from "../placement/sectionPlacer";

const apartM = 25;

/** The water beside one section, and the places on it that are taken by all that floats or swims there. */
export class WaterSite {
  readonly #taken: Place[] = [];

  constructor(readonly placer: SectionPlacer) {
    const {
      world: { scenery },
      section: { lakes },
      afloat,
    } = placer;
    this.#taken.push(
      ...afloat.map(({ x, z }): Place => [x, z]),
      ...[...scenery.legacyBoats(), ...lakes.flatMap((lake) => scenery.lakeBoats(lake))].map(({ x, z }): Place => [
        x,
        z,
      ]),
    );
  }

  hasRoom(x: number, z: number, r: number): boolean {
    return (
      !this.placer.ground.isTaken(x, z, r) &&
      this.#taken.every(([otherX, otherZ]) => Math.hypot(otherX - x, otherZ - z) >= apartM)
    );
  }

  take(x: number, z: number): void {
    this.#taken.push([x, z]);
  }
}
