import { BufferAttribute, BufferGeometry, DynamicDrawUsage, type IUniform, Mesh, type Vector3 } from "three";
import { Disposer } from "../../../../core/disposer";
import { riverSinkM } from "../../../nature/water/surfaces/riverRibbon";
import { unmirroredLayer } from "../../../shaders/mirrors";
import { emptyPlace, type LanePlace } from "./shipLane";
import { wakeMaterial } from "./wakeMaterial";

export interface WakingShip {
  /** Half of its length, and of its width. */
  halfM: number;
  beamM: number;
  /** Full speed in metres a second. */
  v: number;
  /** Writes the ship's place at this time into `out`. */
  at: (timeS: number, out: LanePlace) => LanePlace;
}

const visibleM = 700;
/** Metres over which wakes fade before they disappear at `visibleM`. */
const fadeM = 250;
/** Seconds between two updates. Ships are slow: nobody sees that their wakes follow a little later. */
const stepS = 0.05;
const aboveWaterM = 0.08;
/** Share of the foam's opacity that is left at night. */
const nightShare = 0.2;

/** Ribs across the wake: some along the hull, as shares of its length, and more behind it. */
const besideHull = [0, 0.03, 0.08, 0.2, 0.5, 0.97] as const;
const behindHull = 14;
const ribs = besideHull.length + behindHull;
/**
 * Points of a rib: each bow wave has an outer foot, a crest and an inner foot, the foam of the screw an edge and a
 * middle.
 */
const columns = 10;
const perShip = ribs * columns;

/** Distance of a rib from the bow, in metres. */
function ribM(rib: number, lengthM: number): number {
  if (rib < besideHull.length) return besideHull[rib] * lengthM;
  return lengthM + behindM(lengthM) * ((rib - besideHull.length) / (behindHull - 1)) ** 1.5;
}

/** Metres behind the stern over which a wake can be seen. */
const behindM = (lengthM: number) => 60 + 1.8 * lengthM;

/**
 * Foam and waves behind all ships, in one mesh. Each wake lies where the ship has been, as that follows from the time
 * alone.
 */
export class ShipWakes {
  readonly mesh: Mesh;
  readonly #owned = new Disposer();
  readonly #positions: BufferAttribute;
  readonly #colours: BufferAttribute;
  readonly #place = emptyPlace();
  #drawnS = -Infinity;
  #originX = 0;
  #originY = 0;
  #originZ = 0;

  /** `night` runs from 0 by day to 1 at night. */
  constructor(
    private readonly ships: readonly WakingShip[],
    private readonly night: IUniform<number>,
  ) {
    const count = ships.length * perShip;
    const geometry = this.#owned.own(new BufferGeometry());
    this.#positions = new BufferAttribute(new Float32Array(3 * count), 3).setUsage(DynamicDrawUsage);
    this.#colours = new BufferAttribute(new Float32Array(4 * count).fill(1), 4).setUsage(DynamicDrawUsage);
    geometry.setAttribute("position", this.#positions).setAttribute("color", this.#colours);
    geometry.setAttribute(
      "normal",
      new BufferAttribute(
        Float32Array.from({ length: 3 * count }, (_, i) => (i % 3 === 1 ? 1 : 0)),
        3,
      ),
    );
    geometry.setIndex(ships.flatMap((_, ship) => ribbonIndex(ship * perShip)));
    this.mesh = new Mesh(geometry, this.#owned.own(wakeMaterial()));
    this.mesh.name = "city-kielwasser";
    this.mesh.frustumCulled = this.mesh.matrixAutoUpdate = false;
    this.mesh.renderOrder = 1;
    this.mesh.userData.sight = null;
    this.mesh.layers.set(unmirroredLayer);
  }

  update(timeS: number, camera: Vector3): void {
    if (Math.abs(timeS - this.#drawnS) < stepS) return;
    this.#drawnS = timeS;
    let shown = 0;
    for (let i = 0; i < this.ships.length; i++) {
      const ship = this.ships[i];
      const { x, z, alt } = ship.at(timeS, this.#place);
      const awayM = Math.max(Math.abs(x - camera.x), Math.abs(z - camera.z));
      if (awayM > visibleM) continue;
      if (shown === 0) this.#moveOrigin(x, alt, z);
      this.#trail(ship, timeS, shown++ * perShip, Math.min(1, (visibleM - awayM) / fadeM));
    }
    const { mesh } = this;
    mesh.visible = shown > 0;
    if (shown === 0) return;
    mesh.geometry.setDrawRange(0, shown * 6 * (ribs - 1) * (columns - 1));
    this.#positions.needsUpdate = this.#colours.needsUpdate = true;
    (mesh.material as { opacity: number }).opacity = 0.95 * (1 - (1 - nightShare) * this.night.value);
  }

  #moveOrigin(x: number, y: number, z: number): void {
    this.#originX = x;
    this.#originY = y;
    this.#originZ = z;
    this.mesh.matrix.setPosition(x, y, z);
    this.mesh.matrixWorldNeedsUpdate = true;
  }

  #trail({ halfM, beamM, v, at }: WakingShip, timeS: number, first: number, strength: number): void {
    const lengthM = 2 * halfM;
    const reachM = behindM(lengthM);
    const place = this.#place;
    let beforeM = lengthM + reachM + 1;
    at(timeS - beforeM / v, place);
    for (let rib = ribs - 1; rib >= 0; rib--) {
      const awayM = ribM(rib, lengthM);
      const { x: beforeX, z: beforeZ } = place;
      at(timeS - awayM / v, place);
      const { x, z, alt, kurs } = place;
      const cos = Math.cos(kurs);
      const sin = Math.sin(kurs);
      // 1 at full speed. Where a ship lay still or turned around, there is no foam.
      const speed = Math.max(0, (x - beforeX) * cos + (z - beforeZ) * sin) / (beforeM - awayM);
      const force = strength * Math.min(1, speed * speed);
      beforeM = awayM;

      const sternM = awayM - lengthM;
      const age = Math.max(0, sternM / reachM);
      const crestM = 0.3 + beamM * (1 - Math.exp(-awayM / beamM)) + 0.17 * awayM;
      const crest = force * (1 - age) * (0.6 * Math.exp(-awayM / (8 * beamM)) + 0.45);
      const footM = 0.5 + 0.03 * awayM;
      const washM = Math.min(0.8 * beamM + 0.05 * Math.max(0, sternM), crestM - footM);
      const wash = sternM < 0 ? 0 : force * (1 - age) ** 1.3;
      const bowX = x + cos * halfM - this.#originX;
      const bowZ = z + sin * halfM - this.#originZ;
      const y = alt - riverSinkM + aboveWaterM - this.#originY;
      for (let side = -1; side <= 1; side += 2) {
        for (let k = 0; k < columns / 2; k++) {
          const besideM = k === 0 ? 0.45 * washM : k === 1 ? washM : crestM + (k - 3) * footM;
          const vertex = first + rib * columns + (side < 0 ? columns / 2 - 1 - k : columns / 2 + k);
          this.#positions.setXYZ(vertex, bowX - sin * side * besideM, y, bowZ + cos * side * besideM);
          this.#colours.setW(vertex, k === 0 ? wash : k === 3 ? crest : 0);
        }
      }
    }
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.#owned.dispose();
  }
}

function ribbonIndex(first: number): number[] {
  return Array.from({ length: (ribs - 1) * (columns - 1) }, (_, i) => {
    const a = first + Math.floor(i / (columns - 1)) * columns + (i % (columns - 1));
    return [a, a + columns, a + 1, a + 1, a + columns, a + columns + 1];
  }).flat();
}
