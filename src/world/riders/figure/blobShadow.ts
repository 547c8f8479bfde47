import { BufferAttribute, BufferGeometry, CustomBlending, DoubleSide, Mesh, MeshBasicMaterial, type Object3D, OneFactor, OneMinusSrcAlphaFactor, Sphere, type Texture, Vector3 } from "three";
import { Disposer } from "../../../core/disposer";
import { smoothStep } from "../../../core/easing";
import { fadedAt } from "./seeThrough";
import { shadowShapes } from "./shadowShapes";

/** Above the road, which is no plane. */
const heightM = 0.03;
/** Without a direction: a soft spot. */
const round = { widthM: 0.9, lengthM: 2 };
/** Where a tyre stands on the road it is dark in every light: without that, bikes hover. */
const tyre = { awayM: 0.495, widthM: 0.18, lengthM: 0.5, darkness: 1.4 };
/** For so much height, `setSun` is told the shadow's length. */
const toldForM = 1.5;

/** Thin spokes fall apart into dots where they are narrower than a pixel, so plain bikes have this veil in their place. */
const veil = { widthM: 0.62, axleM: 0.34, darkness: 0.28 };

const quads = ["spot", "side", "behind", "spot", "spot", "spokes", "spokes"] as const;
const [spot, side, behind, frontTyre, rearTyre, frontSpokes, rearSpokes] = quads.keys();
const bounds = new Sphere(new Vector3(), 5);

/**
 * What a rider without a real shadow lays on the road: their outline, drawn out from both wheels away from the sun, or a soft spot.
 * What else is dark and half seen through is drawn with it.
 */
export class BlobShadow {
  /** Hangs where the rider is, but doesn't lean with them. */
  readonly mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  readonly #owned = new Disposer();
  readonly #corners = new BufferAttribute(new Float32Array(12 * quads.length), 3);
  readonly #shades = new BufferAttribute(new Float32Array(16 * quads.length).fill(1), 4);
  #opacity = 0.75;
  /** How far one looks through the rider. */
  #faded = 0;
  #sunX = 0;
  #sunZ = 0;
  #stretchM = 0;
  #placedYaw = NaN;
  #placedTilt = 0;
  #hasVeil = false;

  /** `texture` shows the `shadowShapes`; `rider` has the place and heading. */
  constructor(texture: Texture, private readonly rider: Object3D) {
    const geometry = this.#owned.own(new BufferGeometry());
    const uvs = quads.flatMap((name) => {
      const { u, v } = shadowShapes[name];
      return [u[0], v[0], u[1], v[0], u[0], v[1], u[1], v[1]];
    });
    geometry.setAttribute("position", this.#corners).setAttribute("color", this.#shades).setAttribute("uv", new BufferAttribute(new Float32Array(uvs), 2));
    geometry.setIndex(quads.flatMap((_, i) => [0, 1, 2, 2, 1, 3].map((corner) => 4 * i + corner)));
    // Drawn after the world and before riders: it lies above the road, and would cover the lower end of their tyres. The picture stays opaque, or the page would shine through.
    const paint = this.#owned.own(new MeshBasicMaterial({
      map: texture, vertexColors: true, blending: CustomBlending, blendSrcAlpha: OneFactor, blendDstAlpha: OneMinusSrcAlphaFactor, opacity: this.#opacity, side: DoubleSide, depthWrite: false, polygonOffset: true, polygonOffsetFactor: -4, polygonOffsetUnits: -50,
    }));
    geometry.boundingSphere = bounds;
    this.mesh = new Mesh(geometry, paint);
    this.mesh.renderOrder = 1;
    this.place();
  }

  show(opacity: number): void {
    this.mesh.visible = opacity > 0;
    this.#opacity = opacity;
    this.#placedYaw = NaN;
    this.place();
  }

  /** The direction leads away from the sun. */
  setSun(x: number, z: number, stretchM: number): void {
    if (x === this.#sunX && z === this.#sunZ && stretchM === this.#stretchM) return;
    this.#sunX = x;
    this.#sunZ = z;
    this.#stretchM = stretchM;
    this.#placedYaw = NaN;
    this.place();
  }

  /** `tiltRad` is how far the bike leans to its right, `hasVeil` whether it lacks spokes. Both stay as they were when only the light changes. */
  place(tiltRad = this.#placedTilt, hasVeil = this.#hasVeil): void {
    if (!this.mesh.visible) return;
    const yaw = this.rider.rotation.y;
    const faded = fadedAt(this.rider.position);
    if (faded === this.#faded && Math.abs(yaw - this.#placedYaw) < 0.01 && Math.abs(tiltRad - this.#placedTilt) < 0.01 && hasVeil === this.#hasVeil) return;
    this.#placedTilt = tiltRad;
    this.#hasVeil = hasVeil;
    this.#faded = faded;
    this.#placedYaw = yaw;
    this.mesh.material.opacity = this.#opacity * (1 - faded);
    const besideSun = this.#sunX * Math.cos(yaw) - this.#sunZ * Math.sin(yaw);
    const alongSun = this.#sunX * Math.sin(yaw) + this.#sunZ * Math.cos(yaw);
    const perM = this.#stretchM / toldForM;
    const isRound = perM <= 0;
    this.#lie(spot, 0, round.widthM, round.lengthM, isRound ? 1 : 0);
    // Where both outlines are wide, they would darken the road twice.
    this.#stand(side, besideSun * perM, alongSun * perM, isRound ? 0 : 1);
    this.#stand(behind, besideSun * perM, alongSun * perM, isRound ? 0 : smoothStep(0.6, 0.95, Math.abs(alongSun)));
    // However dark the rest is, they are the same.
    for (const [quad, away] of [[frontTyre, tyre.awayM], [rearTyre, -tyre.awayM]]) this.#lie(quad, away, tyre.widthM, tyre.lengthM, tyre.darkness / Math.max(this.#opacity, 0.01));
    this.#fillWheel(frontSpokes, tyre.awayM);
    this.#fillWheel(rearSpokes, -tyre.awayM);
    this.#corners.needsUpdate = this.#shades.needsUpdate = true;
  }

  #lie(quad: number, z: number, widthM: number, lengthM: number, shade: number): void {
    for (let corner = 0; corner < 4; corner++) {
      this.#set(4 * quad + corner, (corner % 2 - 0.5) * widthM, z + (Math.floor(corner / 2) - 0.5) * lengthM, shade);
    }
  }

  /** Lays an outline down: what is a metre high reaches so far to the side and ahead. */
  #stand(quad: number, besideM: number, aheadM: number, shade: number): void {
    const { across, up } = shadowShapes[quads[quad]];
    for (let corner = 0; corner < 4; corner++) {
      const [a, y] = [across[corner % 2], up[Math.floor(corner / 2)]];
      this.#set(4 * quad + corner, y * besideM + (quad === behind ? a : 0), y * aheadM + (quad === side ? a : 0), shade);
    }
  }

  #fillWheel(quad: number, z: number): void {
    const [sin, cos] = [Math.sin(this.#placedTilt), Math.cos(this.#placedTilt)];
    for (let corner = 0; corner < 4; corner++) {
      const y = veil.axleM + (Math.floor(corner / 2) - 0.5) * veil.widthM;
      this.#set(4 * quad + corner, -sin * y, z + (corner % 2 - 0.5) * veil.widthM, this.#hasVeil ? veil.darkness / Math.max(this.#opacity, 0.01) : 0, cos * y);
    }
  }

  #set(vertex: number, x: number, z: number, shade: number, y = heightM): void {
    this.#corners.setXYZ(vertex, x, y, z);
    this.#shades.setW(vertex, shade);
  }

  dispose(): void { this.#owned.dispose(); }
}
