import { whole } from "../src/core/steps";
import type { ColorMeshBuilder } from "../src/world/city/mesh/colorMeshBuilder";
import { plazaHeightAt } from "../src/world/city/sites/plaza";
import { sightPavingAt } from "../src/world/city/sites/sightPaving";
import { roadPavement } from "../src/world/city/street/floorAt";
import type { HeightAt } from "../src/world/landscape/buildSite";
import type { Side, WorldLayout } from "../src/world/records";
import { Footway } from "../src/world/road/footway";
import { heightOn, kerbProfile } from "../src/world/road/section/profiles";
import { hasRoadside, routePlace } from "../src/world/routes/routePlace";
import { SpatialHash } from "../src/world/space/spatialHash";

const cellM = 4;
/** A face counts as a floor if its normal points up at least so much: steeper ones are kerbs and walls. */
const levelNormal = 0.5;
/** How far feet may be in the floor or above it: slabs are laid unevenly, and posts reach a little into the ground. */
const [sunkM, hoveringM] = [0.12, 0.15];

/** Finds the faces of a builder that look up, by place. */
export class Surfaces {
  readonly #cells = new SpatialHash(cellM);
  readonly #triangles: number[][] = [];

  constructor(
    builder: ColorMeshBuilder,
    private readonly middle: { x: number; z: number },
  ) {
    const {
      attributes: { position, normal },
      index,
    } = whole(builder.geometrySteps(false, [middle.x, 0, middle.z]));
    for (let at = 0; at < index!.count; at += 3) {
      const corners = [0, 1, 2].map((corner) => index!.getX(at + corner));
      if (normal.getY(corners[0]) < levelNormal) continue;
      const [xs, ys, zs] = [
        corners.map((corner) => position.getX(corner)),
        corners.map((corner) => position.getY(corner)),
        corners.map((corner) => position.getZ(corner)),
      ];
      const [x, z] = [xs, zs].map((values) => (Math.min(...values) + Math.max(...values)) / 2);
      this.#cells.insert(
        this.#triangles.length,
        x,
        z,
        Math.max(...xs.map((value) => Math.abs(value - x)), ...zs.map((value) => Math.abs(value - z))),
      );
      this.#triangles.push([...xs, ...ys, ...zs]);
    }
  }

  /** Altitudes of all faces at a place, in any order. */
  at(worldX: number, worldZ: number): number[] {
    const [x, z] = [worldX - this.middle.x, worldZ - this.middle.z];
    return (this.#cells.at(x, z) ?? []).flatMap((id) => {
      const [ax, bx, cx, ay, by, cy, az, bz, cz] = this.#triangles[id];
      const area = (bz - cz) * (ax - cx) + (cx - bx) * (az - cz);
      const a = ((bz - cz) * (x - cx) + (cx - bx) * (z - cz)) / area;
      const b = ((cz - az) * (x - cx) + (ax - cx) * (z - cz)) / area;
      return a >= 0 && b >= 0 && a + b <= 1 ? a * ay + b * by + (1 - a - b) * cy : [];
    });
  }
}

/** What feet stand on in a city, by what is really drawn there. */
export class StreetFloor {
  readonly #paving: Surfaces[] = [];
  /** Faces of things that stand there: platforms and steps, but also tables. */
  readonly #things: Surfaces[] = [];
  readonly #footway: Footway;

  constructor(
    private readonly world: WorldLayout,
    private readonly heightAt: HeightAt,
  ) {
    this.#footway = new Footway(world);
  }

  add(paving: ColorMeshBuilder, things: readonly ColorMeshBuilder[], middle: { x: number; z: number }): void {
    this.#paving.push(new Surfaces(paving, middle));
    this.#things.push(...things.map((builder) => new Surfaces(builder, middle)));
  }

  /**
   * What is wrong with feet at that altitude. Feet above the ground are no fault if they stand on a thing, or with
   * `isBuilt` on a building.
   */
  faultAt({ x, y, z }: Record<"x" | "y" | "z", number>, isBuilt = false): string | false {
    const { world, heightAt } = this;
    const ground = plazaHeightAt(world, x, z) ?? sightPavingAt(world, heightAt, x, z) ?? heightAt(x, z);
    const floor = Math.max(ground, this.#kerbsideAt(x, z), ...this.#paving.flatMap((surfaces) => surfaces.at(x, z)));
    if (floor > y + sunkM) return `${Math.round(100 * (floor - y))} cm deep in the ground`;
    const isOnThing = () =>
      this.#things.some((surfaces) => surfaces.at(x, z).some((level) => Math.abs(level - y) < hoveringM));
    return !isBuilt && floor < y - hoveringM && !isOnThing() && `${Math.round(100 * (y - floor))} cm above the ground`;
  }

  /** Altitude of the road's own pavement; −Infinity where there is none. */
  #kerbsideAt(x: number, z: number): number {
    const {
      world,
      world: { route },
    } = this;
    const place = routePlace(world, x, z);
    if (!place || !hasRoadside(world, place.d)) return -Infinity;
    const [outM, side] = [Math.abs(place.lat), (place.lat < 0 ? -1 : 1) as Side];
    const shape = roadPavement(world, place.d, side);
    if (outM < kerbProfile.back || outM >= shape.at(-1)![0]) return -Infinity;
    return (
      route.altAt(place.d) +
      heightOn(shape, outM) -
      kerbProfile.top +
      this.#footway.heightAt(place.d, side * kerbProfile.back)
    );
  }
}
