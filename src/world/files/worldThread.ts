import { WorkThread } from "../../core/workThread";

export type WorldJobs = {
  /** Paints one of the pictures that are the same in every ride. */
  paint: (name: string) => object | undefined;
  /** Red, green, blue and alpha of the photo at an address, scaled to a square. */
  photo: (address: string, size: number) => Promise<Uint8ClampedArray | undefined>;
};

/** Makes pictures for the worlds, beside the page's own thread. */
export const worldThread = new WorkThread<WorldJobs>(
  () => new Worker(new URL("../workshop/worldWorker.ts", import.meta.url), { type: "module" }),
);
