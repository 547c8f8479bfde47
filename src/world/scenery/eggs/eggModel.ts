import { Group } from "three";
import { whole } from "../../../core/steps";
import { loadWorldModel } from "../../files/models/worldModels";
import type { BuildSite, SectionPiece } from "../../landscape/buildSite";
import { DecorKit } from "../decor/decorKit";
import { buildDecorMeshes } from "../decor/decorMeshes";
import { eggSink } from "../decor/eggSink";
import { SectionPlacer } from "../placement/sectionPlacer";
import type { EggBuilder } from "./egg";

const lakeM = 4;

/** A surprise for test pictures: on level ground, or on a lake. */
export const eggModel = (name: string, build: EggBuilder, momentsS?: readonly number[], isAfloat = false) => ({
  name: `egg-${name}`,
  momentsS,
  async build({ photos, groundAt, preset }: Pick<BuildSite, "photos" | "groundAt" | "preset">): Promise<SectionPiece> {
    const cow = await loadWorldModel("cow");
    const kit = new DecorKit({ models: new Map(cow && [["cow", cow]]), photos, preset });
    const sink = eggSink(new Group());
    const heightAt = isAfloat ? (x: number, z: number) => groundAt(x, z) - lakeM : groundAt;
    const placer = Object.assign(Object.create(SectionPlacer.prototype) as SectionPlacer, {
      groundAt: heightAt,
      world: { field: { waterAt: () => 0 }, grid: { heightAt }, theme: {}, def: { seed: 1 } },
    });
    build({ x: 0, z: 0, yaw: 0 }, { placer, kit, sink });
    whole(buildDecorMeshes(kit, [], sink));
    const { group, animators, owned } = sink;
    const dispose = () => {
      owned.dispose();
      kit.dispose();
    };
    return {
      group,
      update: (timeS) => {
        for (const animate of animators) animate(timeS);
      },
      dispose,
    };
  },
});
