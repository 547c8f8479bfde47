import type { Object3D, Vector3 } from "three";
import type { BikeType } from "../../../../core/settings";
import { loadModelFile } from "../../../files/models/modelFile";
import { bikeModels } from "../../bikeCatalog";
import { fittedHelmet, type LoadedHelmet, helmetPartMap } from "./helmetModels";
import { bikeRootOf, type LoadedBike, analyseBikeModel } from "./loadedBike";
import { modelPartMap } from "./modelPieces";

export type HelmetLevel = "full" | "lod1";
const helmetFiles = { full: "models/helmet_road", lod1: "models/helmet_road_lod1" } satisfies Record<
  HelmetLevel,
  string
>;

/**
 * Models of bikes and helmets, as far as they can be loaded. Nobody waits for one: a bike without a model is the road
 * bike.
 */
export class BikeModelFiles {
  readonly #bikes = new Map<BikeType, LoadedBike>();
  readonly #helmets = new Map<HelmetLevel, LoadedHelmet>();
  #loading: Promise<void> | undefined;

  /** `load` reads a file of the worlds, such as "models/bike_aero", and may fail. */
  constructor(private readonly load: (path: string) => Promise<Object3D>) {}

  /** Loads everything once; later calls share it. Never rejects. */
  loadBikeModels(): Promise<void> {
    return (this.#loading ??= Promise.all([
      ...(Object.keys(bikeModels) as (keyof typeof bikeModels)[]).map((type) => this.#loadBike(type)),
      ...(Object.keys(helmetFiles) as HelmetLevel[]).map((level) =>
        this.#read(helmetFiles[level], (scene) => {
          const helmet = helmetPartMap(scene);
          if (helmet) this.#helmets.set(level, helmet);
        }),
      ),
    ]).then(() => {}));
  }

  bike(type: BikeType | undefined): LoadedBike | undefined {
    return type && this.#bikes.get(type);
  }

  hasBikeModel(type: BikeType | undefined): boolean {
    return this.bike(type) !== undefined;
  }

  hasHelmetModel(level: HelmetLevel): boolean {
    return this.#helmets.has(level);
  }

  /** Undefined while that level isn't loaded. */
  helmetFromModel(
    level: HelmetLevel,
    colour: number,
    head: Vector3,
    scale?: Vector3,
  ): ReturnType<typeof fittedHelmet> | undefined {
    const helmet = this.#helmets.get(level);
    return helmet && fittedHelmet(helmet, colour, head, scale);
  }

  async #loadBike(type: keyof typeof bikeModels): Promise<void> {
    const { file } = bikeModels[type];
    const simpler = (ending: string) => this.#read(`${file}${ending}`, (scene) => modelPartMap(bikeRootOf(scene)));
    const [bike, lod1, lod2] = await Promise.all([
      this.#read(file, (scene) => analyseBikeModel(scene, bikeModels[type])),
      simpler("_lod1"),
      simpler("_lod2"),
    ]);
    if (!bike) return;
    Object.assign(bike.levels, lod1 && { lod1 }, lod2 && { lod2 });
    this.#bikes.set(type, bike);
  }

  /** What a file holds, undefined when it is missing or broken. */
  async #read<T>(path: string, read: (scene: Object3D) => T): Promise<T | undefined> {
    try {
      return read(await this.load(path));
    } catch {
      return undefined;
    }
  }
}

export const bikeModelFiles = new BikeModelFiles(
  async (path) => (await loadModelFile(path.replace("models/", ""))).scene,
);
