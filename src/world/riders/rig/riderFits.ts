import { type BikeType, bikeTypes } from "../../../core/settings";
import type { Steps } from "../../../core/steps";
import { bikeElbow, isUprightBike } from "../bikeCatalog";
import { disposeBikeInstance } from "../bikes/bikeParts";
import type { BikeParts } from "../bikes/bikeRecords";
import type { RiderBodyModel } from "../body/riderBodyModel";
import { type BikeToRide, fitRider, type RiderFit } from "./fitRider";
import { PosedBody } from "./posedBody";
import { saddleSurface, saddleSurfaceAt, type SaddleSurface, surfaceOf } from "./saddleSurface";

const fits = new WeakMap<RiderBodyModel, Map<string, RiderFit | undefined>>();

/**
 * Finds how a figure sits on a type of bike, worked out once for each size. `sole` is the lowest point of its shoes.
 * Undefined when nobody could sit there.
 */
export function riderFit(model: RiderBodyModel, size: number, type: BikeType, sole: number): RiderFit | undefined {
  return keptFit(model, size, sole, type, () => saddleSurface(type, "medium"), {
    isUpright: isUprightBike(type),
    elbowDeg: bikeElbow(type),
  });
}

/** Works out the fits of all other riders ahead of time, so that no frame waits when one of them joins a ride. */
export function* prepareFits(models: readonly RiderBodyModel[], sizes: readonly number[], sole: number): Steps {
  for (const type of bikeTypes) {
    for (const model of models) {
      for (const size of sizes) {
        try {
          riderFit(model, size, type, sole);
        } catch {
          // Left for later: whoever takes this bike meets the same error, and gets another one.
        }
        yield;
      }
    }
  }
}

/** Finds how a figure sits on a sporty bike that isn't in the catalog. */
export function riderFitOn(
  model: RiderBodyModel,
  size: number,
  name: string,
  sole: number,
  build: () => BikeParts,
): RiderFit | undefined {
  return keptFit(
    model,
    size,
    sole,
    name,
    () => {
      const bike = build();
      const surface = surfaceOf(bike);
      disposeBikeInstance(bike);
      return surface;
    },
    { isUpright: false, elbowDeg: bikeElbow("road") },
  );
}

function keptFit(
  model: RiderBodyModel,
  size: number,
  sole: number,
  bike: string,
  measure: () => SaddleSurface | undefined,
  ride: Omit<BikeToRide, "anchors">,
): RiderFit | undefined {
  const known = fits.get(model) ?? new Map<string, RiderFit | undefined>();
  fits.set(model, known);
  const key = `${bike} ${size} ${sole}`;
  if (!known.has(key)) {
    const surface = measure();
    const body = new PosedBody(model);
    body.setScale(size);
    body.sole = sole;
    known.set(
      key,
      surface &&
        fitRider(body, {
          ...ride,
          anchors: surface.anchors,
          seatM: surface.top + 0.002,
          saddleHeightAt: (x, z) => saddleSurfaceAt(surface, x, z),
        }),
    );
  }
  return known.get(key);
}
