import type { Span } from "../records";
import { forwardDistance } from "../routes/loopDistance";
import { isInSpans } from "../routes/spans";
import type { RoadStyle } from "./roadStyles";

/** What a tyre can roll on. */
export const surfaceKinds = ["asphalt", "gravel", "cobble", "wood", "metal"] as const;
export type TyreSurface = (typeof surfaceKinds)[number];

/** Which surface one route has where. Distances in metres. */
export interface SurfaceSource {
  length: number;
  loop: boolean;
  shoulder: RoadStyle["shoulder"];
  /** The bridges that reach into a stretch of road. */
  bridges: (from: number, to: number) => readonly Span[];
  deck: TyreSurface | "concrete";
  tunnels?: readonly Span[];
  cobble: readonly Span[];
  extra: readonly { span: Span; kind: TyreSurface }[];
}

export interface SurfaceAt {
  surface: TyreSurface;
  /** Whether the place lies on a bridge. */
  deck: boolean;
  tunnel: boolean;
}

/** Tells on which surface a rider rolls. */
export class SurfaceSampler {
  readonly #at: SurfaceAt = { surface: "asphalt", deck: false, tunnel: false };

  constructor(readonly src: SurfaceSource) {}

  /**
   * Returns the surface at a route distance, in a record that the next call overwrites. Without a distance, as on a
   * side road, there are neither bridges nor tunnels.
   */
  at(distM: number | null, offRoad: boolean): Readonly<SurfaceAt> {
    const { src } = this;
    const at = this.#at;
    const d =
      distM === null || !Number.isFinite(distM)
        ? null
        : src.loop
          ? forwardDistance(0, distM, Math.max(1, src.length))
          : distM;
    at.tunnel = d !== null && src.tunnels !== undefined && this.inSpans(d, src.tunnels);
    at.deck = d !== null && this.inSpans(d, src.bridges(d - 1, d + 1));
    if (at.deck) at.surface = src.deck === "concrete" ? "asphalt" : src.deck;
    else if (offRoad) at.surface = src.shoulder === "curb" ? "cobble" : "gravel";
    else at.surface = d === null ? "asphalt" : this.#onRoad(d);
    return at;
  }

  /** Both ends of a span belong to it. */
  inSpans(x: number, spans: readonly Span[]): boolean {
    return isInSpans(spans, x);
  }

  #onRoad(d: number): TyreSurface {
    const { cobble, extra } = this.src;
    if (this.inSpans(d, cobble)) return "cobble";
    for (const { span, kind } of extra) if (span[0] <= d && d <= span[1]) return kind;
    return "asphalt";
  }
}
