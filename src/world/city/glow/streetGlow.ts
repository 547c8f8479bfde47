import { type IUniform, LinearFilter, type Texture, type Vector3Like, Vector4 } from "three";
import { clamp } from "../../../core/numbers";
import { makeDataTexture } from "../../files/bakes/bakedTextures";

/** Points along each side of the map, which shows a square of the city around the camera. */
const side = 256;
const pointM = 2;
/** The map is drawn anew when the camera is this far from its middle, in metres. */
const strayM = 48;
/** Range of heights, in metres, that the map's third channel can tell. */
export const glowHeightsM = 64;

interface Glow {
  channel: 0 | 1;
  reachM: number;
  strength: number;
}
const lampGlow: Glow = { channel: 0, reachM: 11, strength: 1 };
const shopGlow: Glow = { channel: 1, reachM: 6, strength: 0.3 };

export type GroundPlace = Pick<Vector3Like, "x" | "z">;

/** What shines in one section: lamps stand on the street, shop windows are points on the pavement before them. */
export interface StreetLights {
  lamps: readonly Vector3Like[];
  /** `y` is given for windows whose ground lies higher than that of the lamps around them. */
  shops: readonly (GroundPlace & Partial<Vector3Like>)[];
}

export interface StreetGlowUniforms {
  /** Map of the city from above. Channels: light of lamps, light of shops, and how high the street lies. */
  tStreetGlow: IUniform<Texture>;
  /**
   * The map's corner in x and z, the share of its width that a metre takes, and the height in the middle of its range.
   */
  uGlowFrame: IUniform<Vector4>;
  /** From 0 by day to 1 at night. */
  uGlowNight: IUniform<number>;
}

/**
 * How lamps and shop windows light a city's streets at night: a map that walls, pavements and people look their light
 * up in, however many lamps there are.
 */
export class StreetGlow {
  readonly #bytes = new Uint8Array(4 * side * side);
  readonly #map = Object.assign(makeDataTexture(this.#bytes, side, side, false), {
    anisotropy: 1,
    generateMipmaps: false,
    minFilter: LinearFilter,
  });
  readonly #sections = new Set<StreetLights>();
  readonly #frame = new Vector4(0, 0, 1 / (side * pointM), 0);
  readonly uniforms: StreetGlowUniforms;
  #isStale = true;

  constructor(private readonly night: IUniform<number>) {
    this.uniforms = { tStreetGlow: { value: this.#map }, uGlowFrame: { value: this.#frame }, uGlowNight: night };
  }

  /** Adds the lights of a section. Returns a function that takes them away again. */
  add(lights: StreetLights): () => void {
    this.#sections.add(lights);
    this.#isStale = true;
    return () => {
      this.#sections.delete(lights);
      this.#isStale = true;
    };
  }

  /** Moves the map with the camera. Costs nothing by day, and little at night until the camera has come further. */
  follow({ x, z }: Vector3Like): void {
    if (this.night.value <= 0) return;
    const half = (side * pointM) / 2;
    const hasStrayed = Math.max(Math.abs(this.#frame.x + half - x), Math.abs(this.#frame.y + half - z)) > strayM;
    if (!this.#isStale && !hasStrayed) return;
    this.#isStale = false;
    this.#frame.x = Math.round((x - half) / pointM) * pointM;
    this.#frame.y = Math.round((z - half) / pointM) * pointM;
    this.#paint();
  }

  dispose(): void {
    this.#map.dispose();
  }

  #paint(): void {
    const bytes = this.#bytes.fill(0);
    const lamps = Array.from(this.#sections, (section) => section.lamps)
      .flat()
      .filter((lamp) => this.#isNear(lamp));
    this.#frame.w = lamps.reduce((sum, { y }) => sum + y, 0) / Math.max(1, lamps.length);
    for (let at = 2; at < bytes.length; at += 4) bytes[at] = 128;
    // A lamp tells the street's height for 24 m around it: as far as from one lamp to the next.
    for (const lamp of lamps) this.#raise(lamp, lamp.y, 24);
    for (const { shops } of this.#sections)
      for (const shop of shops)
        if (shop.y !== undefined && this.#isNear(shop)) this.#raise(shop, shop.y, shopGlow.reachM);
    for (const lamp of lamps) this.#shine(lamp, lampGlow);
    for (const { shops } of this.#sections)
      for (const shop of shops) if (this.#isNear(shop)) this.#shine(shop, shopGlow);
    this.#map.needsUpdate = true;
  }

  #isNear({ x, z }: GroundPlace): boolean {
    const [u, v] = [x - this.#frame.x, z - this.#frame.y];
    return Math.min(u, v) > 0 && Math.max(u, v) < side * pointM;
  }

  #raise(place: GroundPlace, y: number, reachM: number): void {
    const height = Math.round(255 * clamp(0.5 + (y - this.#frame.w) / glowHeightsM, 0, 1));
    this.#around(place, reachM, (at) => {
      this.#bytes[at + 2] = height;
    });
  }

  #shine(light: GroundPlace, { channel, reachM, strength }: Glow): void {
    this.#around(light, reachM, (at, share) => {
      this.#bytes[at + channel] = Math.min(255, this.#bytes[at + channel] + 255 * strength * (1 - share) ** 2);
    });
  }

  /**
   * Visits all points of the map around a place. `share` is the square of their distance, 1 at the end of the reach.
   */
  #around({ x, z }: GroundPlace, reachM: number, paint: (at: number, share: number) => void): void {
    const [u, v, reach] = [(x - this.#frame.x) / pointM - 0.5, (z - this.#frame.y) / pointM - 0.5, reachM / pointM];
    for (let row = Math.max(0, Math.ceil(v - reach)); row <= Math.min(side - 1, v + reach); row++) {
      for (let column = Math.max(0, Math.ceil(u - reach)); column <= Math.min(side - 1, u + reach); column++) {
        const share = ((column - u) ** 2 + (row - v) ** 2) / reach ** 2;
        if (share < 1) paint(4 * (row * side + column), share);
      }
    }
  }
}
