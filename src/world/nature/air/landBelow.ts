import { InstancedBufferAttribute, type Vector2, type Vector3 } from "three";
import { smoothStep } from "../../../core/easing";

export type SurfaceAt = (x: number, z: number) => number;

interface Banks {
  /** x, height and z of each bank. */
  places: Float32Array;
  /** Width and height of each bank, and a third number that isn't used here. */
  sizes: Float32Array;
  /** Metres that each bank moves while the wind moves one; 1 if left out. */
  paces?: Float32Array;
  /** Half the side of the square around the camera in which banks come round again. */
  reachM: number;
  baseY: number;
  surfaceAt: SurfaceAt;
}

/** Distance up to which mist runs off to lower land, however level a hilltop or shoulder is. */
const aroundM = 220;

/**
 * Finds what each bank of mist lies on: the height of land or water, how it rises along x and z, and how much mist
 * stays there, 0 to 1.
 */
export class LandBelow {
  readonly planes: InstancedBufferAttribute;
  #next = 0;
  #isKnown = false;

  constructor(private readonly banks: Banks) {
    this.planes = new InstancedBufferAttribute(new Float32Array((banks.places.length / 3) * 4), 4);
  }

  /**
   * Has to run each frame: it looks at all banks at first, then at one in a frame, as they drift slowly. `drift` is how
   * far the wind has carried them.
   */
  follow(camera: Vector3, drift: Vector2): void {
    const { planes } = this;
    for (let k = this.#isKnown ? 1 : planes.count; k > 0; k--) {
      this.#look(this.#next, camera, drift);
      this.#next = (this.#next + 1) % planes.count;
    }
    this.#isKnown = true;
    planes.needsUpdate = true;
  }

  #look(i: number, camera: Vector3, drift: Vector2): void {
    const { places, sizes, paces, reachM, baseY, surfaceAt } = this.banks;
    const pace = paces ? paces[i] : 1;
    const x = camera.x + folded(places[3 * i] + pace * drift.x - camera.x, reachM);
    const z = camera.z + folded(places[3 * i + 2] + pace * drift.y - camera.z, reachM);
    const away = 0.3 * sizes[3 * i];
    const [west, east, north, south] = [
      surfaceAt(x - away, z),
      surfaceAt(x + away, z),
      surfaceAt(x, z - away),
      surfaceAt(x, z + away),
    ];
    const middle = surfaceAt(x, z);
    const lowest = Math.min(
      surfaceAt(x - aroundM, z),
      surfaceAt(x + aroundM, z),
      surfaceAt(x, z - aroundM),
      surfaceAt(x, z + aroundM),
    );
    const mean = (west + east + north + south) / 4;
    const [riseX, riseZ] = [(east - west) / (2 * away), (south - north) / (2 * away)];
    // Mist gathers low down on level ground, and runs off slopes and crests.
    const stays =
      smoothStep(0.22, 0.08, Math.hypot(riseX, riseZ)) *
      smoothStep(6, 1, middle - mean) *
      smoothStep(14, 5, middle - lowest) *
      smoothStep(140, 50, middle - baseY);
    this.planes.setXYZW(i, Math.max(middle, mean), riseX, riseZ, stays);
  }
}

const folded = (awayM: number, reachM: number) => awayM - 2 * reachM * Math.floor((awayM + reachM) / (2 * reachM));
