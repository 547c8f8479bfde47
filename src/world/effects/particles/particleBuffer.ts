import { clamp } from "../../../core/numbers";

/** A new particle, in metres, seconds and linear colours, which may exceed 1 for what glows. */
export interface ParticleSpec {
  x: number;
  y: number;
  z: number;
  vx: number;
  vy: number;
  vz: number;
  life: number;
  r: number;
  g: number;
  b: number;
  a?: number;
  /** Gravity: how much faster it falls each second, in m/s². */
  grav?: number;
  /** How quickly the air slows it: after 1 / `drag` seconds, 37 % of its speed is left. */
  drag?: number;
  /** Sideways wobble, m/s. */
  flutter?: number;
  /** Factor on the layer's usual size. */
  scale?: number;
}

/** Makes a particle to keep, and to fill for each `emit`, so that frames leave no garbage. */
export const keptParticle = (usual: Partial<ParticleSpec> = {}): Required<ParticleSpec> =>
  Object.assign(
    { x: 0, y: 0, z: 0, vx: 0, vy: 0, vz: 0, life: 1, r: 1, g: 1, b: 1, a: 1, grav: 0, drag: 0, flutter: 0, scale: 1 },
    usual,
  );

const longestStepS = 0.1;
const fadeInS = 0.06;
const fadeOutShare = 0.35;
/**
 * Height above the road below the rider at which paper comes to rest, as the road's middle is a little higher than its
 * edges.
 */
const liesAboveM = 0.05;

/** Small things that fly for a while. When all slots are taken, the oldest particle gives way. */
export class ParticleBuffer {
  readonly cap: number;
  /** Position, colour with what is left of its opacity, and speed of the particle in each slot. */
  readonly pos: Float32Array;
  readonly rgba: Float32Array;
  readonly vel: Float32Array;
  /** Share of its life that is left, and size of the particle in each slot. */
  readonly form: Float32Array;
  alive = 0;
  /** One more than the last slot that may be alive. */
  used = 0;
  readonly #opacity: Float32Array;
  readonly #leftS: Float32Array;
  readonly #lifeS: Float32Array;
  /** Gravity, drag, flutter, and where in its wobble it began, of the particle in each slot. */
  readonly #physics: Float32Array;
  /** Step and time of the frame: as arguments of hundreds of calls, they would leave garbage. */
  readonly #clock = new Float64Array(2);
  #next = 0;
  #hasGround = false;
  #groundX = 0;
  #groundY = 0;
  #groundZ = 0;
  #riseX = 0;
  #riseZ = 0;

  constructor(capacity: number) {
    const cap = (this.cap = Math.max(1, Math.floor(capacity)));
    this.pos = new Float32Array(3 * cap);
    this.rgba = new Float32Array(4 * cap);
    this.vel = new Float32Array(3 * cap);
    this.form = new Float32Array(2 * cap);
    this.#opacity = new Float32Array(cap);
    this.#leftS = new Float32Array(cap);
    this.#lifeS = new Float32Array(cap);
    this.#physics = new Float32Array(4 * cap);
  }

  /**
   * From now on, what falls comes to rest on this slope: a point of it, and metres of height for each metre in x and z.
   */
  setGround(x: number, y: number, z: number, riseX: number, riseZ: number): void {
    this.#hasGround = true;
    this.#groundX = x;
    this.#groundY = y + liesAboveM;
    this.#groundZ = z;
    this.#riseX = riseX;
    this.#riseZ = riseZ;
  }

  emit({ x, y, z, vx, vy, vz, life, r, g, b, a = 1, grav = 0, drag = 0, flutter = 0, scale = 1 }: ParticleSpec): void {
    if (!(life > 0) || life === Infinity) return;
    const i = this.#next;
    this.#next = (i + 1) % this.cap;
    if (this.#leftS[i] <= 0) this.alive++;
    this.used = Math.max(this.used, i + 1);
    const { pos, vel, rgba, form } = this;
    pos[3 * i] = x;
    pos[3 * i + 1] = y;
    pos[3 * i + 2] = z;
    vel[3 * i] = vx;
    vel[3 * i + 1] = vy;
    vel[3 * i + 2] = vz;
    rgba[4 * i] = r;
    rgba[4 * i + 1] = g;
    rgba[4 * i + 2] = b;
    rgba[4 * i + 3] = 0;
    form[2 * i] = 1;
    form[2 * i + 1] = scale;
    this.#opacity[i] = a;
    this.#leftS[i] = this.#lifeS[i] = life;
    this.#physics[4 * i] = grav;
    this.#physics[4 * i + 1] = drag;
    this.#physics[4 * i + 2] = flutter;
    this.#physics[4 * i + 3] = (i * 2.399) % (2 * Math.PI);
  }

  update(dt: number, time: number): void {
    if (this.alive === 0) return;
    const stepS = clamp(dt, 0, longestStepS);
    this.#clock[0] = stepS;
    this.#clock[1] = time;
    let alive = 0;
    let used = 0;
    for (let i = 0; i < this.used; i++) {
      if (this.#leftS[i] <= 0) continue;
      const leftS = (this.#leftS[i] -= stepS);
      if (leftS <= 0) {
        this.rgba[4 * i + 3] = 0;
        continue;
      }
      alive++;
      used = i + 1;
      const lifeS = this.#lifeS[i];
      const left = (this.form[2 * i] = leftS / lifeS);
      this.rgba[4 * i + 3] =
        this.#opacity[i] * Math.min(1, (lifeS - leftS) / fadeInS) * Math.min(1, left / fadeOutShare);
      this.#move(i);
    }
    this.alive = alive;
    this.used = used;
  }

  clear(): void {
    this.#leftS.fill(0);
    for (let i = 0; i < this.used; i++) this.rgba[4 * i + 3] = 0;
    this.alive = this.used = 0;
  }

  #move(i: number): void {
    const { pos, vel } = this;
    const stepS = this.#clock[0];
    const time = this.#clock[1];
    const x = 3 * i;
    const y = x + 1;
    const z = x + 2;
    const p = 4 * i;
    const drag = this.#physics[p + 1];
    const flutter = this.#physics[p + 2];
    const kept = drag > 0 ? Math.exp(-drag * stepS) : 1;
    vel[x] *= kept;
    vel[y] = vel[y] * kept - this.#physics[p] * stepS;
    vel[z] *= kept;
    pos[x] += vel[x] * stepS;
    pos[y] += vel[y] * stepS;
    pos[z] += vel[z] * stepS;
    if (flutter > 0) {
      const angle = this.#physics[p + 3] + 5.3 * time;
      pos[x] += Math.sin(angle) * flutter * stepS;
      pos[z] += Math.cos(0.73 * angle) * flutter * stepS;
    }
    if (!this.#hasGround || vel[y] >= 0) return;
    const groundY = this.#groundY + (pos[x] - this.#groundX) * this.#riseX + (pos[z] - this.#groundZ) * this.#riseZ;
    if (pos[y] > groundY) return;
    pos[y] = groundY;
    vel[x] = vel[y] = vel[z] = 0;
    this.#physics[p] = this.#physics[p + 2] = 0;
  }
}
