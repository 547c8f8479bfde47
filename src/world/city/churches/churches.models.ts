import type { Model } from "../../../../tests/tools/models";
import type { Steps } from "../../../core/steps";
import type { Group } from "three";
import { disposeGeometries } from "../../mesh/disposeGeometries";
import { churchMaterials } from "../../scenery/stone/churchMaterials";
import { setNightLevel } from "../../scenery/stone/floodlight";
import type { DetailLevel } from "../mesh/atlasMeshes";
import { cathedralLevel } from "./cathedral/buildCathedral";
import { buildGrossStMartin, buildStAposteln, buildStKunibert } from "./romanesque/buildChurch";

const model = (name: string, build: (level: DetailLevel) => Group | Steps<Group>): Model => ({
  name: `city-${name}`,
  levels: ["high", "low"],
  *build({ lampGlow }, level) {
    yield* churchMaterials();
    setNightLevel(lampGlow.value);
    const made = build(level as DetailLevel);
    const group = "next" in made ? yield* made : made;
    // Turns its west front towards the camera.
    group.rotation.y = Math.PI / 2;
    return {
      group,
      dispose: () => disposeGeometries(group),
    };
  },
});

export default [
  model("cathedral", (level) => cathedralLevel(level)),
  model("gross-st-martin", buildGrossStMartin),
  model("st-aposteln", buildStAposteln),
  model("st-kunibert", buildStKunibert),
] satisfies Model[];
