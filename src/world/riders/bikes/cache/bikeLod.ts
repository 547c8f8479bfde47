import type { Object3D } from "three";
import type { BikeLevel } from "../../../records";
import type { BikeLook, BikeParts } from "../bikeRecords";
import type { BikeBuildCache } from "./bikeBuildCache";
import { bikeLevels } from "./bikeLevels";

/**
 * One rider's bike at several levels of detail. A level that was shown once stays in the scene, hidden, so that going
 * back to it costs nothing.
 */
export class BikeLod {
  readonly #held = new Map<BikeLevel, BikeParts>();
  readonly #look: BikeLook;
  #level: BikeLevel = "low";
  #active: BikeParts;

  /** `prepare` gets each level before it is shown for the first time. */
  constructor(
    private readonly cache: BikeBuildCache,
    look: BikeLook,
    private readonly parent: Object3D,
    private readonly prepare: (bike: BikeParts) => void,
    private readonly levels: readonly BikeLevel[] = bikeLevels,
  ) {
    this.#look = { ...look };
    const bike = cache.take(this.#look, "low", true);
    if (!bike) throw new Error("Rad nicht verfügbar");
    this.#active = this.#add("low", bike);
    for (const level of levels) if (level !== "low") cache.request(this.#look, level);
  }

  get level(): BikeLevel {
    return this.#level;
  }
  get active(): BikeParts {
    return this.#active;
  }

  /**
   * Shows another level. Undefined when nothing changes: that level is shown already, doesn't exist or isn't built yet.
   */
  show(level: BikeLevel): BikeParts | undefined {
    if (level === this.#level || !this.levels.includes(level)) return undefined;
    const bike = this.#held.get(level) ?? this.#take(level);
    if (!bike) return undefined;
    this.#active.root.visible = false;
    bike.root.visible = true;
    this.#level = level;
    return (this.#active = bike);
  }

  dispose(): void {
    for (const bike of this.#held.values()) this.cache.release(bike);
    this.#held.clear();
  }

  #take(level: BikeLevel): BikeParts | undefined {
    const bike = this.cache.take(this.#look, level);
    return bike && this.#add(level, bike);
  }

  #add(level: BikeLevel, bike: BikeParts): BikeParts {
    this.prepare(bike);
    this.#held.set(level, bike);
    this.parent.add(bike.root);
    return bike;
  }
}
