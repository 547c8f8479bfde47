import { Emitter } from "../emitter";
import { pageStore, type TextStore } from "../storage";
import { oneOf } from "../storedFields";

/** How much the program celebrates: with everything, quietly, or not at all. */
export const fxLevels = ["full", "calm", "off"] as const;
export type FxLevel = (typeof fxLevels)[number];

/** The next level when riders step through them; after the last comes the first. */
export const nextFxLevel = (level: FxLevel): FxLevel => fxLevels[(fxLevels.indexOf(level) + 1) % fxLevels.length];

const storageKey = "tarnwell.fx.level.v1";
const readLevel = oneOf(fxLevels, "full");

export class FxLevelStore {
  readonly onChange = new Emitter<FxLevel>();
  readonly #store: TextStore;
  #level: FxLevel;

  constructor(store: TextStore) {
    this.#store = store;
    this.#level = readLevel(store.get(storageKey));
  }

  get level(): FxLevel {
    return this.#level;
  }

  set(level: FxLevel): void {
    if (level === this.#level || !fxLevels.includes(level)) return;
    this.#level = level;
    this.#store.set(storageKey, level);
    this.onChange.emit(level);
  }
}

export const fxLevelStore = new FxLevelStore(pageStore);
