import { Disposer } from "../../../core/disposer";
import { ParticleBuffer } from "./particleBuffer";
import type { ParticleLook } from "./particleMaterials";
import { particleMesh, type ParticleMesh } from "./particleMesh";

/** One layer of particles. It costs nothing while none is alive. */
export class ParticleSprites {
  readonly core: ParticleBuffer;
  readonly points: ParticleMesh;
  /** How fast the eye moves. */
  readonly move;
  readonly #owned = new Disposer();
  readonly #rise;

  /** `size` in metres. */
  constructor({ cap, size, look }: { cap: number; size: number; look: ParticleLook }) {
    this.core = new ParticleBuffer(cap);
    const { mesh, rise, move } = particleMesh(look, size, this.core, this.#owned);
    this.points = mesh;
    this.#rise = rise;
    this.move = move;
  }

  /** Whether nothing flies and nothing is shown. */
  get isIdle(): boolean {
    return this.core.alive === 0 && !this.points.visible;
  }

  /** Sets where the road lies and how it rises: particles come to rest on it. */
  setGround(x: number, y: number, z: number, riseX: number, riseZ: number): void {
    this.core.setGround(x, y, z, riseX, riseZ);
    this.#rise.set(riseX, riseZ);
  }

  update(dt: number, time: number): void {
    const { core, points } = this;
    if (this.isIdle) return;
    core.update(dt, time);
    const { geometry } = points;
    geometry.instanceCount = core.used;
    points.visible = core.alive > 0;
    if (core.used === 0) return;
    const { aPlace, color, aSpeed, aForm } = geometry.attributes;
    aPlace.needsUpdate = color.needsUpdate = aSpeed.needsUpdate = aForm.needsUpdate = true;
  }

  dispose(): void {
    this.#owned.dispose();
  }
}
