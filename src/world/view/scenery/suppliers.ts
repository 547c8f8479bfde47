import { inSlices } from "../../../core/inSlices";
import { type Steps, withPatience } from "../../../core/steps";
import { settleWithin } from "../../../core/settleWithin";
import { emptyWorld, type WorldProviders } from "../providers";

/** Time limit for loading. No area waits as long for files of its own. */
const loadingMs = 20_000;
/** Time limit for building. Slow machines need their time: only what would never end is given up. */
const buildingMs = 60_000;

function without(error: unknown): WorldProviders {
  console.warn("Something is missing in this world.", error);
  return emptyWorld;
}

/**
 * Asks the areas of the program for what they put into a world. If one fails, or never comes to an end, only its own
 * part is missing.
 */
export class Suppliers {
  constructor(
    private readonly providers: WorldProviders,
    private readonly signal: AbortSignal,
  ) {}

  get<T>(ask: (from: WorldProviders) => T): T {
    try {
      return ask(this.providers);
    } catch (error) {
      return ask(without(error));
    }
  }

  async build<T>(ask: (from: WorldProviders) => Steps<T>): Promise<T> {
    try {
      return await inSlices(withPatience(ask(this.providers), buildingMs), this.signal);
    } catch (error) {
      this.signal.throwIfAborted();
      return inSlices(ask(without(error)), this.signal);
    }
  }

  /** Loads something for a world, and frees it if it comes too late. */
  async load<T extends { dispose: () => void }>(ask: (from: WorldProviders) => Promise<T>): Promise<T> {
    try {
      const loading = ask(this.providers);
      const loaded = await settleWithin(loading, loadingMs);
      if (loaded) return loaded;
      loading.then(
        (late) => late.dispose(),
        () => {},
      );
      throw new Error("it took too long to load");
    } catch (error) {
      return ask(without(error));
    }
  }
}
