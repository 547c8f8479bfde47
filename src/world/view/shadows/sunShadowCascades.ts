import { DirectionalLight, type LightShadow, RedFormat, Vector3 } from "three";
import { roundTo } from "../../../core/numbers";
import { cascadeExtent, lightMarginM, type CascadeSettings, type CascadeSpec } from "./cascadeSpec";

const up = new Vector3(0, 1, 0);

/**
 * Shrinks the colour of a shadow map to one byte for each texel, the least there is. Only the depth is read, but
 * three.js also makes a colour, of four bytes.
 */
function spareColour(shadow: LightShadow): void {
  let { map } = shadow;
  Object.defineProperty(shadow, "map", {
    get: () => map,
    set(made: typeof map) {
      if (made) made.texture.format = RedFormat;
      map = made;
    },
  });
}

/** One light whose shadow map follows the rider. */
class Cascade {
  spec: CascadeSpec | undefined;
  #isFitted = false;
  #extent = { hx: 0, hy: 0, depth: 0 };
  #marginM = 0;

  constructor(readonly light: DirectionalLight) {
    spareColour(light.shadow);
  }

  configure(spec: CascadeSpec | undefined): void {
    const {
      light,
      light: { shadow },
    } = this;
    this.spec = spec;
    light.castShadow = spec !== undefined;
    const size = spec?.size ?? 512;
    if (shadow.mapSize.x !== size) {
      shadow.mapSize.set(size, size);
      this.dispose();
    }
    shadow.autoUpdate = !spec || spec.every <= 1;
    shadow.needsUpdate = true;
    shadow.radius = spec?.soft ?? 1;
    this.refit();
  }

  refit(): void {
    this.#isFitted = false;
  }

  /** Length of the longest shadow that the map can hold, from the thing that casts it along the sun's rays. */
  get longestM(): number {
    return this.spec ? this.#marginM + 2 * this.#extent.depth : 0;
  }

  /** Frees the map; the next frame makes it anew. */
  dispose(): void {
    this.light.shadow.map?.dispose();
    this.light.shadow.map = null;
  }

  place(ground: Vector3, view: Vector3, sunDir: Vector3, axes: readonly [Vector3, Vector3], frame: number): void {
    const {
      spec,
      light,
      light: { shadow },
    } = this;
    if (!spec) return;
    if (!this.#isFitted) this.#fit(spec, sunDir);
    if (spec.every > 1) {
      if (frame % spec.every !== 0 && shadow.map) return;
      shadow.needsUpdate = true;
    }
    const { hx, hy, depth } = this.#extent;
    const center = light.target.position.copy(ground).addScaledVector(view, spec.ahead);
    // Moves in whole texels, or every shadow's edge would crawl as the rider moves.
    snap(center, axes[0], (2 * hx) / spec.size);
    snap(center, axes[1], (2 * hy) / spec.size);
    light.position.copy(center).addScaledVector(sunDir, this.#marginM + depth);
    light.target.updateMatrixWorld();
  }

  #fit({ r, h, size }: CascadeSpec, sunDir: Vector3): void {
    const extent = cascadeExtent(sunDir, r, h);
    const { hx, hy, depth } = extent;
    const marginM = lightMarginM(sunDir.y);
    this.#isFitted = true;
    this.#extent = extent;
    this.#marginM = marginM;
    const { shadow } = this.light;
    const camera = shadow.camera;
    Object.assign(camera, { left: -hx, right: hx, top: hy, bottom: -hy, near: 1, far: marginM + 2 * depth + 1 });
    camera.updateProjectionMatrix();
    const texelM = (2 * Math.max(hx, hy)) / size;
    shadow.normalBias = 1.4 * texelM;
    shadow.bias = (-0.6 * texelM) / (camera.far - camera.near);
    shadow.needsUpdate = true;
  }
}

function snap(center: Vector3, axis: Vector3, step: number): void {
  const along = center.dot(axis);
  center.addScaledVector(axis, roundTo(along, step) - along);
}

/** Sharp sun shadows around the rider, and wide ones further out that are drawn less often. */
export class SunShadowCascades {
  /** A black light that only carries the second shadow map. */
  readonly far = Object.assign(new DirectionalLight(0x000000, 0), { name: "sun-far-cascade", visible: false });
  readonly #near: Cascade;
  readonly #wide: Cascade;
  readonly #axes: [Vector3, Vector3] = [new Vector3(1, 0, 0), new Vector3(0, 0, 1)];
  readonly #lastSun = new Vector3();
  #frame = 0;

  constructor(private readonly sun: DirectionalLight) {
    this.#near = new Cascade(sun);
    this.#wide = new Cascade(this.far);
  }

  /** The longest shadow that is drawn, measured along the sun's rays. 0 without shadows. */
  get longestM(): number {
    return Math.max(this.#near.longestM, this.#wide.longestM);
  }

  /** Returns whether another number of lights casts shadows now: materials are compiled for that number. */
  configure(settings: CascadeSettings | undefined): boolean {
    const before = this.sun.castShadow ? (this.far.visible ? 2 : 1) : 0;
    this.#near.configure(settings?.near);
    this.#wide.configure(settings?.far);
    this.far.visible = settings?.far !== undefined;
    return before !== (settings ? (settings.far ? 2 : 1) : 0);
  }

  /**
   * Moves the shadow maps. Takes the ground below the rider, the level direction of the view, and the direction towards
   * the sun.
   */
  update(ground: Vector3, view: Vector3, sunDir: Vector3): void {
    if (!this.#near.spec) {
      this.sun.target.position.copy(ground);
      this.sun.position.copy(this.sun.target.position).add(sunDir);
      this.sun.target.updateMatrixWorld();
      return;
    }
    this.far.shadow.intensity = this.sun.shadow.intensity;
    if (this.#lastSun.distanceToSquared(sunDir) > 1e-8) {
      this.#lastSun.copy(sunDir);
      const [across, along] = this.#axes;
      across.crossVectors(up, sunDir);
      if (across.lengthSq() < 1e-8) across.set(1, 0, 0);
      across.normalize();
      along.crossVectors(sunDir, across).normalize();
      this.#near.refit();
      this.#wide.refit();
    }
    this.#frame++;
    for (const cascade of [this.#near, this.#wide]) cascade.place(ground, view, sunDir, this.#axes, this.#frame);
  }

  dispose(): void {
    this.#near.dispose();
    this.#wide.dispose();
    this.far.dispose();
  }
}
