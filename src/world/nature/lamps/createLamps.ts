import { Vector3 } from "three";
import { StepRunner } from "../../../core/steps";
import type { LampKit } from "../../landscape/buildSite";
import { buildLampGroup } from "./lampGroup";
import { LampLights } from "./lampLights";
import { lampSpots } from "./lampSpots";
import { pavedGround } from "./pavedGround";

/** Greatest distance from the middle of a bridge's road that the light of the lamps beside it reaches. */
const deckReachM = 20;

/** Lights the street lamps of a world. */
export function createLamps(site: Parameters<typeof pavedGround>[0]): LampKit {
  const groundAt = pavedGround(site);
  const field = site.layout?.field;
  const roadAt =
    field &&
    ((x: number, z: number) => {
      const road = field.near(x, z);
      return road && road.d < deckReachM ? road.footAlt : NaN;
    });
  const lights = new LampLights();
  // A lamp that nobody sees: its shaders are compiled with the world's, long before the first real one comes into view.
  const making = new StepRunner(buildLampGroup(lights, [{ head: new Vector3(), foot: new Vector3() }], () => 0));
  making.runUntil(Infinity);
  const sample = making.result!;
  sample.group.name = "lamp-sample";
  sample.group.visible = false;
  return {
    group: sample.group,
    *ofGroup(decor) {
      const spots = lampSpots(decor);
      return spots.length > 0 ? yield* buildLampGroup(lights, spots, groundAt, roadAt) : null;
    },
    setGlow: (glow) => lights.setGlow(glow),
    dispose() {
      sample.dispose();
      lights.dispose();
    },
  };
}
