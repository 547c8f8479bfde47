import { BufferAttribute, BufferGeometry, Color, DoubleSide, DynamicDrawUsage, Mesh, MeshBasicMaterial } from "three";
import { Disposer } from "../../../core/disposer";
import { clamp, fract } from "../../../core/numbers";
import { trailReachM, TrailSpan } from "./cheerLight";
import { bandTexture, dimAtNight, lightOnRoad } from "./cheerMaterials";
import { TrailBuffer } from "./trailBuffer";

const longestM = 12;
/** Distance from the middle of a bike back to its rear wheel. */
const rearWheelM = 0.6;
const aboveM = 0.03;
/** Length over which the front wheel weaves once around the track of the rear one. */
const swayLengthM = 5;
/** Brightness of the trail. It is above 1, so that the middle of a line turns white and its edges keep the colour. */
const glow = 1.3;
const strips = [
  { halfM: 0.045, swayM: 0, share: 1, growM: 0.15 },
  { halfM: 0.035, swayM: 0.07, share: 0.55, growM: 0.15 },
  { halfM: 0.3, swayM: 0, share: 0.14, growM: 0.8 },
] as const;

/** Light that the rider's own wheels leave on the road for a few seconds. */
export class LightTrail {
  readonly mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  readonly #owned = new Disposer();
  readonly #way: TrailBuffer;
  readonly #strips: number;
  readonly #places: BufferAttribute;
  readonly #colours: BufferAttribute;
  readonly #span = new TrailSpan();
  /** The point that is being written: place, direction, distance fed until then, light. */
  readonly #point = new Float64Array(7);
  /** Colour and strength to which the trail is changing. */
  readonly #nextColour = new Color();
  #nextStrength = 0;
  #strength = 0;
  #isOn = false;
  #reachM = 0;
  #fromM = 0;
  #slope = 0;
  #lastX = 0;
  #lastY = 0;
  #lastZ = 0;

  constructor(stepM: number, hasBand: boolean) {
    const way = (this.#way = new TrailBuffer(Math.ceil(longestM / stepM) + 2, stepM));
    this.#strips = hasBand ? 3 : 2;
    const points = way.cap + 1;
    const corners = 2 * this.#strips * points;
    const across = Float32Array.from({ length: 2 * corners }, (_, i) => (i % 2 ? 0.5 : (i / 2) % 2));
    const faces: number[] = [];
    for (let i = 0; i < way.cap; i++) {
      for (let strip = 0; strip < this.#strips; strip++) {
        const r = 2 * (strip * points + i);
        faces.push(r, r + 1, r + 2, r + 1, r + 3, r + 2);
      }
    }
    const geometry = this.#owned.own(new BufferGeometry()).setIndex(faces);
    this.#places = new BufferAttribute(new Float32Array(3 * corners), 3).setUsage(DynamicDrawUsage);
    this.#colours = new BufferAttribute(new Float32Array(4 * corners).fill(glow), 4).setUsage(DynamicDrawUsage);
    geometry
      .setAttribute("position", this.#places)
      .setAttribute("color", this.#colours)
      .setAttribute("uv", new BufferAttribute(across, 2));
    const material = this.#owned.own(
      new MeshBasicMaterial({
        ...lightOnRoad,
        map: this.#owned.own(bandTexture()),
        vertexColors: true,
        side: DoubleSide,
        forceSinglePass: true,
      }),
    );
    this.mesh = Object.assign(new Mesh(geometry, material), { frustumCulled: false, visible: false, renderOrder: 2 });
    dimAtNight(this.mesh, () => 1);
  }

  start(colour: number, durationS: number, strength: number, time: number): void {
    const share = clamp(strength, 0, 1);
    if (!(durationS > 0) || !(share > 0)) return;
    this.#nextColour.set(colour);
    this.#nextStrength = share;
    if (!this.#isOn || this.#span.isOver(time)) {
      this.mesh.material.color.set(colour);
      this.#strength = share;
      this.#way.clear();
      this.#fromM = this.#way.odo;
    }
    this.#span.prolong(durationS, time);
    this.#isOn = true;
  }

  update(
    stepS: number,
    time: number,
    x: number,
    y: number,
    z: number,
    dirX: number,
    dirZ: number,
    speedMs: number,
  ): void {
    this.#feelSlope(x, y, z);
    if (!this.#isOn) return;
    const { mesh } = this;
    mesh.visible = false;
    this.#isOn = !this.#span.isOver(time);
    if (!this.#isOn || !Number.isFinite(x + y + z)) return;

    const way = this.#way;
    const wheelY = y - rearWheelM * this.#slope;
    mesh.position.set(x - rearWheelM * dirX, wheelY, z - rearWheelM * dirZ);
    way.feed(mesh.position.x, wheelY, mesh.position.z, dirX, dirZ);
    const dt = clamp(stepS, 0, 0.1);
    this.#reachM += (trailReachM(speedMs) - this.#reachM) * Math.min(1, 2.5 * dt);
    const lengthM = Math.min(this.#reachM, way.odo - this.#fromM);
    const change = Math.min(1, 8 * dt);
    this.#strength += (this.#nextStrength - this.#strength) * change;
    mesh.material.color.lerp(this.#nextColour, change);
    const light = this.#span.light(time) * this.#strength;
    if (lengthM < 0.3 || light < 0.01) return;

    const point = this.#point;
    const { x: fromX, z: fromZ } = mesh.position;
    point[0] = fromX;
    point[1] = wheelY;
    point[2] = fromZ;
    point[3] = dirX;
    point[4] = dirZ;
    point[5] = way.odo;
    point[6] = light;
    this.#write(0, fromX, wheelY, fromZ);
    let points = 1;
    for (let i = 0, backM = 0; i < way.count && backM < lengthM; i++) {
      way.read(i, point);
      backM = way.odo - point[5];
      const age = backM / lengthM;
      // Some places go out before others, as embers do.
      const early = fract(1e4 * Math.sin(point[5]));
      point[6] = light * Math.max(0, 1 - age) ** 2 * (1 - 0.7 * early * Math.min(1, 2.5 * age));
      this.#write(points++, fromX, wheelY, fromZ);
    }
    if (points < 2) return;
    mesh.visible = true;
    mesh.geometry.setDrawRange(0, 6 * this.#strips * (points - 1));
    this.#places.needsUpdate = this.#colours.needsUpdate = true;
  }

  dispose(): void {
    this.#owned.dispose();
  }

  /** Finds how steep the road is: on a climb, the rear wheel stands lower than the bike's middle. */
  #feelSlope(x: number, y: number, z: number): void {
    const movedM = Math.hypot(x - this.#lastX, z - this.#lastZ);
    if (!(movedM > 0.02)) return;
    if (movedM < 4) this.#slope = clamp((y - this.#lastY) / movedM, -0.3, 0.3);
    this.#lastX = x;
    this.#lastY = y;
    this.#lastZ = z;
  }

  /** Writes point `i` of all strips, relative to the mesh: the tracks of both wheels, and their glow on the road. */
  #write(i: number, fromX: number, fromY: number, fromZ: number): void {
    const [places, colours, point] = [this.#places.array, this.#colours.array, this.#point];
    const sway = Math.sin((2 * Math.PI * point[5]) / swayLengthM);
    const backM = this.#way.odo - point[5];
    for (let strip = 0; strip < this.#strips; strip++) {
      const { halfM, swayM, share, growM } = strips[strip];
      const corner = 2 * (strip * (this.#way.cap + 1) + i);
      for (let end = 0; end < 2; end++) {
        const right = swayM * sway + (2 * end - 1) * halfM;
        const at = 3 * (corner + end);
        places[at] = point[0] - fromX - point[4] * right;
        places[at + 1] = point[1] - fromY + aboveM;
        places[at + 2] = point[2] - fromZ + point[3] * right;
        colours[4 * (corner + end) + 3] = share * point[6] * (backM < growM ? backM / growM : 1);
      }
    }
  }
}
