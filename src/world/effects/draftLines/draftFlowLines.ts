import { type Object3D, Vector3 } from "three";
import { smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { Streaks } from "../streaks";

const count = 26;
const widthM = 0.04;
/**
 * Distances from the eye over which streaks fade in. Right before it, as for a camera that rides ahead of the pair,
 * they would be scratches in the picture.
 */
const near = { fromM: 2, toM: 5 };

interface Seed {
  aside: number;
  heightM: number;
  phase: number;
}

/** Streaks of air from the wheel ahead to the rider who drafts behind it. */
export class DraftFlowLines {
  readonly #streaks = new Streaks(count, widthM);
  readonly #seeds: readonly Seed[];
  /** Place of the eye in the streaks' own frame: seen from the leader, along the road. */
  readonly #eye = new Vector3();
  #strength = 0;

  constructor(random: () => number = Math.random) {
    this.#seeds = Array.from({ length: count }, () => ({
      aside: 2 * random() - 1,
      heightM: 0.55 + 1.1 * random(),
      phase: random(),
    }));
  }

  get lines(): Object3D {
    return this.#streaks.mesh;
  }

  /**
   * Has to run each frame. The road runs along (`dirX`, `dirZ`). The leader is at `leader`, `gapM` ahead of the rider,
   * and seen from `eye`.
   */
  update(
    dt: number,
    time: number,
    strength: number,
    leader: Readonly<Vector3> | null,
    dirX: number,
    dirZ: number,
    gapM: number,
    eye: Readonly<Vector3>,
  ): void {
    const wanted = leader ? clamp(strength, 0, 1) : 0;
    this.#strength += Math.min(1, 3 * dt) * (wanted - this.#strength);
    const streaks = this.#streaks;
    streaks.mesh.visible = false;
    if (!leader || this.#strength <= 0.02) return;

    streaks.mesh.position.copy(leader);
    streaks.mesh.rotation.y = Math.atan2(dirX, dirZ);
    const fromX = eye.x - leader.x;
    const fromZ = eye.z - leader.z;
    this.#eye.set(fromX * dirZ - fromZ * dirX, eye.y - leader.y, fromX * dirX + fromZ * dirZ);
    const lengthM = 0.35 + 0.25 * this.#strength;
    const wayM = Math.max(1.5, gapM + 0.6);
    for (let i = 0; i < count; i++) {
      const { aside, heightM, phase } = this.#seeds[i];
      const share = (phase + 0.9 * time) % 1;
      // The right-hand side lies towards −x.
      const x = -0.42 * aside * (1 - 0.45 * share);
      const y = heightM - 0.15 * share;
      const z = -(0.35 + share * wayM);
      streaks.put(i, x, y, z, lengthM);
      const awayM = Math.sqrt((this.#eye.x - x) ** 2 + (this.#eye.y - y) ** 2 + (this.#eye.z - z) ** 2);
      const bright = 0.85 * Math.sin(Math.PI * share) * this.#strength * smoothStep(near.fromM, near.toM, awayM);
      streaks.paintHead(i, 0.55 * bright, 0.9 * bright, bright);
      streaks.paintTail(i, 0.2 * bright, 0.35 * bright, 0.4 * bright);
    }
    streaks.show();
  }

  dispose(): void {
    this.#streaks.dispose();
  }
}
