import { Group, PerspectiveCamera, Scene, type SkinnedMesh } from "three";
import { bench } from "../../../../tests/tools/bench";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { countingRenderer } from "../../../../tests/tools/countingRenderer";
import { people, readPerson } from "../../../../tests/tools/people";
import { currentQuality, qualityPreset, setCurrentQuality } from "../../quality/preset";
import { personLook } from "../../scenery/people/personColors";
import { unmirroredLayer } from "../../shaders/mirrors";
import { bakeStyle } from "./bake/bakeStyle";
import { createCrowd } from "./createCrowd";
import { MovingState } from "./movingState";
import { peopleBudget } from "./peopleBudget";
import type { CrowdMember } from "./records";
import { pedestrianStyles } from "./styles";

/** People of one of two villages around the start, some of whom walk. */
const members = (group: number) =>
  Array.from({ length: 20 }, (_, i): CrowdMember => ({
    x: 2 * i - 20,
    z: -12 - 14 * group,
    dirRad: 0,
    speed: i % 3 ? 0 : 1.3,
    phase: 0.37 * i + group,
    scene: "country",
    clip: i % 2 ? "Clap" : "Idle",
    ...personLook(i + 50 * group),
  }));

bench("people beside the road", async ({ count, time }) => {
  const usual = currentQuality();
  const camera = new PerspectiveCamera(60, 16 / 9);
  camera.layers.enable(unmirroredLayer);
  for (const [tier, budget] of [
    ["low", 8],
    ["medium", 20],
    ["high", 50],
  ] as const) {
    setCurrentQuality(qualityPreset(tier, false));
    const scene = new Scene();
    const crowds = [0, 1].map((group) => createCrowd(scene, members(group), "medium", { pool: true, styles: people }));
    await Promise.all(crowds.map(({ ready }) => ready));
    peopleBudget.see(camera);
    for (const crowd of crowds) crowd.update(0.016);
    const renderer = countingRenderer();
    renderer.render(scene, camera);
    // Where they cast shadows, the sun draws them into two maps.
    const casting = crowds
      .flatMap(({ object }) => object.children)
      .filter(({ visible, castShadow }) => visible && castShadow).length;
    count(`draw calls on ${tier}`, renderer.info.render.calls + 2 * casting, budget);
    if (tier === "high") {
      const states = members(0).map((member) =>
        Object.assign(new MovingState(), { x: member.x, z: member.z, speed: member.speed }),
      );
      const frame = () => {
        peopleBudget.see(camera);
        for (const state of states) state.z += 0.001;
        for (const crowd of crowds) crowd.update(0.016, states, camera.position);
      };
      time("forty people in a frame", frame);
      count("bytes for forty people", bytesPerCall(frame), 200);
    }
    for (const crowd of crowds) crowd.dispose();
  }
  const near = createCrowd(
    new Group(),
    members(0)
      .slice(0, 6)
      .map((member) => ({ ...member, z: -3, x: 0, style: "woman_casual" })),
    "high",
    { styles: people },
  );
  await near.ready;
  const step = () => near.update(0.016, undefined, camera.position);
  step();
  count(
    "people near by",
    near.object.children.filter((mesh) => (mesh as SkinnedMesh).isSkinnedMesh && mesh.visible).length,
  );
  time("six people near by in a frame", step);
  count("bytes for six people near by", bytesPerCall(step), 200);
  near.dispose();
  setCurrentQuality(usual);

  const { scene, animations } = await readPerson("hu_woman_casual");
  time("baking both forms of a figure, all steps", () =>
    Array.from(bakeStyle(pedestrianStyles[1], "both", scene, animations)),
  );
});
