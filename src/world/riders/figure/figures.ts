import { Group, type Object3D, type Texture } from "three";
import { inSlices } from "../../../core/inSlices";
import type { BikeType } from "../../../core/settings";
import type { Steps } from "../../../core/steps";
import { settleWithin } from "../../../core/settleWithin";
import type { RiderFigure } from "../../records";
import { bikeMaterials } from "../bikes/bikeMaterials";
import { BikeBuildCache, type BikeCacheStats } from "../bikes/cache/bikeBuildCache";
import { bikeSamples } from "../bikes/jointedBike";
import { bikeModelFiles } from "../bikes/models/bikeModelFiles";
import { smoothSlenderParts } from "../bikes/slenderParts";
import { loadRiderModels } from "../body/loadRiderModels";
import type { RiderBodyModels } from "../body/riderBodyModel";
import { soleOf } from "../gear/outfit";
import type { RiderLook } from "../looks";
import { sizeFactors } from "../namePicks";
import { prepareFits } from "../rig/riderFits";
import { bodySamples } from "./bodySamples";
import { ghostMaterial } from "./ghostMaterial";
import { shadowTexture } from "./shadowShapes";
import { RiderAvatar } from "../avatar/riderAvatar";

export interface FigureOptions {
  isGhost?: boolean;
  label?: string;
  blob?: Texture;
  key?: string;
  bikeType?: BikeType;
}

/** Milliseconds of each frame in which bikes are built, while one is missing. */
const bikeBuildMs = 1.5;
const filesMs = 12_000;

/** Makes the cyclists of one world, and keeps what they share. */
export interface Figures {
  /**
   * Shapes that belong to all figures. Hidden ones have their shaders prepared before the ride, so that nobody who
   * joins later makes a frame wait.
   */
  group?: Object3D;
  create: (look: RiderLook, options: FigureOptions) => Steps<RiderFigure>;
  /** Called once a frame for all figures together. */
  update?: (stepS: number) => void;
  /** How the building of bikes goes on, for developers. */
  readonly bikeStats?: Readonly<BikeCacheStats>;
  dispose: () => void;
}

/**
 * Loads what the riders of all worlds need, and keeps it for the program's life. Whoever calls it before the ride
 * spares the ride the waiting.
 */
export async function loadRiderFiles(): Promise<RiderBodyModels | undefined> {
  // Models that take longer are there for the next ride.
  const [bodies] = await Promise.all([
    settleWithin(loadRiderModels(), filesMs),
    settleWithin(bikeModelFiles.loadBikeModels(), filesMs),
  ]);
  if (bodies)
    await inSlices(prepareFits([bodies, ...(bodies.female ? [bodies.female] : [])], sizeFactors, soleOf(false)));
  return bodies;
}

export async function loadFigures(): Promise<Figures> {
  const ghost = ghostMaterial();
  const shadow = shadowTexture();
  const bodies = await loadRiderFiles();
  const bikes = new BikeBuildCache();
  const real = bodies && { bodies, bikes };
  const samples = [
    bikeSamples(Object.values(bikeMaterials)),
    ...(bodies ? [await inSlices(bodySamples(bodies, ghost))] : []),
  ];
  return {
    group: new Group().add(...samples.map(({ root }) => root)),
    // Shadows show a rider's outline, in place of the world's soft spot.
    create: (look, { isGhost, blob, ...options }) =>
      RiderAvatar.steps(look, { ...options, ...(isGhost && { ghost }), ...(blob && { blob: shadow }) }, real),
    update(stepS) {
      smoothSlenderParts();
      ghost.uniforms.uTime.value += stepS;
      if (bikes.stats.queued > 0) bikes.pump(bikeBuildMs);
    },
    bikeStats: bikes.stats,
    dispose() {
      bikes.dispose();
      for (const sample of samples) sample.dispose();
      ghost.dispose();
      shadow.dispose();
    },
  };
}
