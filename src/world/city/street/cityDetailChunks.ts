import type { Vector3Like } from "three";
import type { WorldLayout, WorldSection } from "../../records";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import type { InstancePlacement, StandingPlace } from "../placements";

/** Somebody who goes up and down beside the road. */
export interface WalkerSpec {
  /** Route distance of the walk's middle. */
  d: number;
  /** Metres beside the road, positive to the right. */
  lat: number;
  range: number;
  /** Metres per second; negative for walkers who set out against the route. */
  speed: number;
  phase: number;
  /** Seconds that they stand at each end of their way. */
  pause: number;
  /** Colour of the shirt. */
  c: number;
  coat: boolean;
  /**
   * Heights above the road's altitude of what they walk on, at equal distances from one end of their walk to the other.
   */
  floors: readonly number[];
}

const chunkM = 250;

/** Small things and people beside a piece of road, which are left out when it is far. */
export class CityDetailChunk {
  readonly detail: ColorMeshBuilder;
  readonly stand: InstancePlacement[] = [];
  readonly coat: InstancePlacement[] = [];
  readonly sit: InstancePlacement[] = [];
  /** People who are talking to somebody. */
  readonly chat: InstancePlacement[] = [];
  readonly walkers: WalkerSpec[] = [];
  readonly flags: InstancePlacement[] = [];
  readonly trees: InstancePlacement[] = [];
  /** Where things touch the ground. The size `s` is the radius in metres that they darken. */
  readonly feet: StandingPlace[] = [];
  /** Ground on which small lamps shine at night, as shop windows do. */
  readonly lights: Vector3Like[] = [];

  constructor(
    readonly cx: number,
    readonly cy: number,
    readonly cz: number,
    isPlain: boolean,
  ) {
    this.detail = new ColorMeshBuilder(isPlain);
  }

  /** Returns `detail` for a thing that stands at this place and darkens the ground within `shadeM` of it. */
  standing(shadeM: number, x: number, y: number, z: number, yaw = 0): ColorMeshBuilder {
    this.feet.push({ x, y, z, s: shadeM });
    return this.detail.frame(x, y, z, yaw);
  }
}

export class CityDetailChunks {
  readonly a: number;
  readonly list: readonly CityDetailChunk[];

  constructor(
    { route }: Pick<WorldLayout, "route">,
    { a, b }: Pick<WorldSection, "a" | "b">,
    readonly isPlain = false,
  ) {
    this.a = a;
    this.list = Array.from({ length: Math.max(1, Math.ceil((b - a) / chunkM)) }, (_, j) => {
      const { x, z, alt } = route.pointAt(route.wrap(a + (j + 0.5) * chunkM));
      return new CityDetailChunk(x, alt, z, isPlain);
    });
  }

  /** Returns the chunk at a route distance, or the nearest one. */
  at(d: number): CityDetailChunk {
    return this.list[Math.min(this.list.length - 1, Math.max(0, Math.floor((d - this.a) / chunkM)))];
  }
}
