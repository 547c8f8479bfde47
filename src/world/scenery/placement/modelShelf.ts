import type { WorldModel } from "../../files/models/worldModel";
import type { WorldModels } from "../../landscape/buildSite";
import { baseModelName, modelSpec } from "../catalog/modelSpec";

export interface ModelSize {
  x: number;
  y: number;
  z: number;
}

/** The models that a world has, in the sizes in which they are placed. One that arrives late is there from then on. */
export class ModelShelf {
  readonly #sizes = new Map<string, ModelSize>();

  constructor(readonly models: WorldModels) {}

  has(name: string): boolean {
    return this.models.has(baseModelName(name));
  }

  model(name: string): WorldModel | undefined {
    return this.models.get(baseModelName(name));
  }

  /** Height in metres to which a model is scaled. Undefined for one that keeps its own height, or that has no spec. */
  heightOf(name: string): number | undefined {
    const spec = modelSpec(name);
    const model = this.model(name);
    return spec?.len && model ? (spec.len * model.size.y) / Math.max(0.01, model.size.x) : spec?.h;
  }

  size(name: string): ModelSize | undefined {
    const known = this.#sizes.get(name);
    const model = this.model(name);
    if (known || !model || !modelSpec(name)) return known;
    const { x, y, z } = model.size;
    const scale = (this.heightOf(name) ?? y) / Math.max(0.01, y);
    const size = { x: x * scale, y: y * scale, z: z * scale };
    this.#sizes.set(name, size);
    return size;
  }

  /** How long one piece of a fence is, and how far it has to be turned to lie along the x axis. */
  span(name: string): { len: number; turn: number } | undefined {
    const size = this.size(name);
    return size && (size.z > size.x ? { len: size.z, turn: Math.PI / 2 } : { len: size.x, turn: 0 });
  }
}
