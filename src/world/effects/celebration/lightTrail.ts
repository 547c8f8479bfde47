import { BufferAttribute, BufferGeometry, DoubleSide, DynamicDrawUsage, Mesh, MeshBasicMaterial } from "three";
import { Disposer } from "../../../core/disposer";
import { clamp } from "../../../core/numbers";
import { trailReachM, TrailSpan } from "./cheerLight";
import { bandTexture, lightOnRoad } from "./cheerMaterials";
import { TrailBuffer } from "./trailBuffer";

const longestM = 12;
/** From the middle of a bike back to where its rear wheel stands. */
const backM = 0.6;

/** Light that the own wheels leave on the road for a few seconds. */
export class LightTrail {
  readonly mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  readonly #owned = new Disposer();
  readonly #way: TrailBuffer;
  readonly #strips: number;
  readonly #places: BufferAttribute;
  readonly #colours: BufferAttribute;
  readonly #span = new TrailSpan();
  #isOn = false;
  #strength = 0;
  #reachM = 0;
  #fromM = 0;
  #slope = 0;
  #lastX = 0;
  #lastY = 0;
  #lastZ = 0;

  constructor(stepM: number, hasBand: boolean) {
    const way = this.#way = new TrailBuffer(Math.ceil(longestM / stepM) + 2, stepM);
    this.#strips = hasBand ? 3 : 2;
    const points = way.cap + 1;
    const corners = 2 * this.#strips * points;
    const across = Float32Array.from({ length: 2 * corners }, (_, i) => i % 2 ? 0.5 : i / 2 % 2);
    const faces: number[] = [];
    for (let i = 0; i < way.cap; i++) {
      for (let strip = 0; strip < this.#strips; strip++) {
        const r = 2 * (strip * points + i);
        faces.push(r, r + 1, r + 2, r + 1, r + 3, r + 2);
      }
    }
    const geometry = this.#owned.own(new BufferGeometry()).setIndex(faces);
    this.#places = new BufferAttribute(new Float32Array(3 * corners), 3).setUsage(DynamicDrawUsage);
    this.#colours = new BufferAttribute(new Float32Array(4 * corners).fill(1), 4).setUsage(DynamicDrawUsage);
    geometry.setAttribute("position", this.#places).setAttribute("color", this.#colours).setAttribute("uv", new BufferAttribute(across, 2));
    const material = this.#owned.own(new MeshBasicMaterial({ ...lightOnRoad, map: this.#owned.own(bandTexture()), vertexColors: true, side: DoubleSide, forceSinglePass: true }));
    this.mesh = Object.assign(new Mesh(geometry, material), { frustumCulled: false, visible: false, renderOrder: 2 });
  }

  start(colour: number, durationS: number, strength: number, time: number): void {
    const share = clamp(strength, 0, 1);
    if (!(durationS > 0) || !(share > 0)) return;
    this.mesh.material.color.set(colour);
    this.#strength = share;
    if (!this.#isOn || this.#span.isOver(time)) {
      this.#way.clear();
      this.#fromM = this.#way.odo;
    }
    this.#span.prolong(durationS, time);
    this.#isOn = true;
  }

  update(stepS: number, time: number, x: number, y: number, z: number, dirX: number, dirZ: number, speedMs: number): void {
    this.#feelSlope(x, y, z);
    if (!this.#isOn) return;
    const { mesh } = this;
    mesh.visible = false;
    this.#isOn = !this.#span.isOver(time);
    if (!this.#isOn || !Number.isFinite(x + y + z)) return;

    const way = this.#way;
    const wheelY = y - backM * this.#slope;
    mesh.position.set(x - backM * dirX, wheelY, z - backM * dirZ);
    way.feed(mesh.position.x, wheelY, mesh.position.z, dirX, dirZ);
    const dt = clamp(stepS, 0, 0.1);
    this.#reachM += (trailReachM(speedMs) - this.#reachM) * Math.min(1, 2.5 * dt);
    const lengthM = Math.min(this.#reachM, way.odo - this.#fromM);
    const light = this.#span.light(time) * this.#strength;
    if (lengthM < 0.3 || light < 0.01) return;

    this.#write(0, 0, 0, 0, dirX, dirZ, light);
    let points = 1;
    for (let i = 0, distM = 0; i < way.count && distM < lengthM; i++) {
      distM = way.dist(i);
      this.#write(points++, way.x(i) - mesh.position.x, way.y(i) - wheelY, way.z(i) - mesh.position.z, way.dirX(i), way.dirZ(i), light * Math.max(0, 1 - distM / lengthM) ** 2);
    }
    if (points < 2) return;
    mesh.visible = true;
    mesh.geometry.setDrawRange(0, 6 * this.#strips * (points - 1));
    this.#places.needsUpdate = this.#colours.needsUpdate = true;
  }

  dispose(): void { this.#owned.dispose(); }

  /** The rear wheel stands lower than the bike's middle on a climb. */
  #feelSlope(x: number, y: number, z: number): void {
    const movedM = Math.hypot(x - this.#lastX, z - this.#lastZ);
    if (!(movedM > 0.02)) return;
    if (movedM < 4) this.#slope = clamp((y - this.#lastY) / movedM, -0.3, 0.3);
    this.#lastX = x;
    this.#lastY = y;
    this.#lastZ = z;
  }

  /** Point `i` of all strips: both lines, and the glow on the road between them. */
  #write(i: number, x: number, y: number, z: number, dirX: number, dirZ: number, light: number): void {
    for (let strip = 0; strip < this.#strips; strip++) {
      const side = strip === 2 ? 0 : 2 * strip - 1;
      const halfM = strip === 2 ? 0.35 : 0.05 * Math.SQRT1_2;
      const upM = strip === 2 ? 0 : 0.05 * Math.SQRT1_2;
      const heightM = strip === 2 ? 0.04 : 0.35;
      const corner = 2 * (strip * (this.#way.cap + 1) + i);
      for (let end = 0; end < 2; end++) {
        const out = 2 * end - 1;
        const right = side * 0.16 + out * halfM * (side || 1);
        this.#places.setXYZ(corner + end, x - dirZ * right, y + heightM + out * upM, z + dirX * right);
        this.#colours.setW(corner + end, strip === 2 ? 0.45 * light : light);
      }
    }
  }
}
