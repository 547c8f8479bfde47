import { Group } from "three";
import type { Steps } from "../../../core/steps";
import { cityModel } from "../../../../tests/tools/cityModel";
import type { SectionPiece } from "../../landscape/buildSite";
import type { WorldLayout } from "../../records";
import type { CityExtrasContext, CityMover } from "../records";
import { cityEggTable } from "../sites/eggs";
import { cityEggBuilders } from "./buildCityEggs";

/** Flat ground beside a river. */
const nowhere = {
  def: {},
  route: { length: 1 },
  scenery: { citySites: () => [] },
  field: { riverAt: () => ({ alt: 0 }), riverClear: () => -1, waterAt: () => undefined },
} as unknown as WorldLayout;

export default cityEggTable.map(({ kind, d, lat, r }) =>
  cityModel(
    `egg-${kind}`,
    function* ({ kit }): Steps<SectionPiece> {
      const group = new Group();
      const movers = new Set<CityMover>();
      const context = {
        w: nowhere,
        heightAt: () => 0,
        kit,
        group,
        movers: {
          push: (...more: CityMover[]) => {
            for (const mover of more) movers.add(mover);
          },
        },
        disposables: [] as { dispose: () => void }[],
        late: () => false,
        roaming: { group, movers },
      };
      // Riders see the scene from this place.
      kit.cam.set(0, 2, 14);
      yield* cityEggBuilders[kind](
        { kind, d, lat, x: 0, z: 0, alt: 0, yaw: 0, r },
        context as unknown as CityExtrasContext,
      );
      return {
        group,
        update(timeS) {
          for (const mover of movers) mover.update(timeS);
        },
        dispose() {
          for (const one of context.disposables) one.dispose();
        },
      };
    },
    { levels: ["high"], momentsS: [3] },
  ),
);
