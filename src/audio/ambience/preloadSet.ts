import { ambienceBedKinds, ambienceBeds, type BedKind } from "./ambienceBeds";
import { ambienceShotKinds, ambienceShotRates, type CallKind } from "./ambienceCalls";
import type { AmbienceScene, WaterDistances } from "./ambienceScene";

/** Whether a world has each kind of water. */
export type WaterKinds = Readonly<Record<keyof WaterDistances, boolean>>;

/**
 * Returns all sounds that may be heard along the route in this weather and at this hour: in and out of woods, near and
 * far from water.
 */
export function ambiencePreloadSet(scene: AmbienceScene, has: WaterKinds): { beds: BedKind[]; shots: CallKind[] } {
  const near = (isNear: boolean): WaterDistances => {
    const distance = (kind: keyof WaterDistances) => (isNear && has[kind] ? 0 : Infinity);
    return { sea: distance("sea"), lake: distance("lake"), stream: distance("stream"), river: distance("river") };
  };
  const inCity = scene.city ? 1 : 0;
  const places = [false, true].flatMap((isNear) =>
    [0, 1].map((forest): AmbienceScene => ({ ...scene, forest, water: near(isNear), tram: inCity, dom: inCity })),
  );
  const [levels, rates] = [places.map(ambienceBeds), places.map(ambienceShotRates)];
  return {
    beds: ambienceBedKinds.filter((kind) => levels.some((at) => at[kind] > 0.02)),
    shots: ambienceShotKinds.filter((kind) => rates.some((at) => (at.get(kind) ?? 0) > 0)),
  };
}
