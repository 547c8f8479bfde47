import type { BikeType } from "../../../core/settings";
import { bikeElbow, isUprightBike } from "../bikeCatalog";
import type { RiderBodyModel } from "../body/riderBodyModel";
import { fitRider, type RiderFit } from "./fitRider";
import { PosedBody } from "./posedBody";
import { saddleSurface, saddleSurfaceAt } from "./saddleSurface";

const fits = new WeakMap<RiderBodyModel, Map<string, RiderFit | undefined>>();

/** How a figure sits on a type of bike, worked out once for each size. `sole` is the lowest point of its shoes. */
export function riderFit(model: RiderBodyModel, size: number, type: BikeType, sole: number): RiderFit | undefined {
  const known = fits.get(model) ?? new Map<string, RiderFit | undefined>();
  fits.set(model, known);
  const key = `${type} ${size} ${sole}`;
  if (!known.has(key)) {
    const surface = saddleSurface(type, "medium");
    const body = new PosedBody(model);
    body.setScale(size);
    body.sole = sole;
    known.set(key, surface && fitRider(body, {
      anchors: surface.anchors, isUpright: isUprightBike(type), elbowDeg: bikeElbow(type),
      seatM: surface.top + 0.002, saddleHeightAt: (x, z) => saddleSurfaceAt(surface, x, z),
    }));
  }
  return known.get(key);
}
