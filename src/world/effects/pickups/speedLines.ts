import type { Object3D } from "three";
import { linearColour } from "../../../core/colour";
import type { RoutePoint } from "../../records";
import { Streaks } from "../streaks";

const count = 60;
const widthM = 0.04;
const [aheadM, behindM] = [14, 16];
const wayM = aheadM + behindM;
const opacity = 0.55;
const [red, green, blue] = linearColour(0xbff6ff);

interface Seed {
  lateralM: number;
  heightM: number;
  phaseM: number;
}

/** Air that rushes past while a boost lasts. */
export class SpeedLines {
  readonly #streaks = new Streaks(count, widthM);
  readonly #seeds: readonly Seed[];
  #strength = 0;
  #rushedM = 0;

  constructor(random: () => number = Math.random) {
    this.#seeds = Array.from({ length: count }, () => ({
      lateralM: 5 * random() - 2.5,
      heightM: 0.3 + 2.4 * random(),
      phaseM: wayM * random(),
    }));
  }

  get lines(): Object3D {
    return this.#streaks.mesh;
  }

  /** `at` is the road below the rider. */
  update(dt: number, isBoosted: boolean, speedMs: number, at: Readonly<RoutePoint>): void {
    this.#strength += Math.min(1, 3 * dt) * (Number(isBoosted) - this.#strength);
    this.#rushedM = (this.#rushedM + (speedMs + 12) * dt) % wayM;
    const streaks = this.#streaks;
    streaks.mesh.visible = false;
    if (this.#strength <= 0.02) return;

    streaks.mesh.position.set(at.x, at.alt, at.z);
    streaks.mesh.rotation.y = Math.atan2(at.dirX, at.dirZ);
    const bright = opacity * this.#strength;
    for (let i = 0; i < count; i++) {
      const { lateralM, heightM, phaseM } = this.#seeds[i];
      streaks.put(i, -lateralM, heightM, aheadM - ((phaseM + this.#rushedM) % wayM), 1.4 + 0.12 * speedMs);
      streaks.paintHead(i, red * bright, green * bright, blue * bright);
      streaks.paintTail(i, red * bright, green * bright, blue * bright);
    }
    streaks.show();
  }

  dispose(): void {
    this.#streaks.dispose();
  }
}
