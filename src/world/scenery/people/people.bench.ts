import { Group, PerspectiveCamera, Scene } from "three";
import { bench } from "../../../../tests/tools/bench";
import { boxSite } from "../../../../tests/tools/boxModels";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { countingRenderer } from "../../../../tests/tools/countingRenderer";
import { people as figures } from "../../../../tests/tools/people";
import { StepRunner } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { currentQuality, qualityPreset, setCurrentQuality } from "../../quality/preset";
import type { Tier } from "../../quality/tiers";
import { peopleBudget } from "../../riders/crowd/peopleBudget";
import { routeEntryById } from "../../routes/catalog";
import { unmirroredLayer } from "../../shaders/mirrors";
import { groundBeside } from "../../view/scenery/groundBeside";
import { DecorKit } from "../decor/decorKit";
import { type EggSink, eggSink } from "../decor/eggSink";
import { placeRaces } from "../decor/steps/races";
import { villageWalks, walkStepM } from "../decor/steps/villageWalks";
import { SectionPlacer } from "../placement/sectionPlacer";
import { PeopleSet } from "./peopleSet";
import { walkPath } from "./walkPath";

const world = buildWorldLayout(routeEntryById("spiegelsee")!);
const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));

/** All that stand and walk beside the sections around a finish. */
async function finish(tier: Tier): Promise<EggSink[]> {
  const isLow = tier === "low";
  const sinks: EggSink[] = [];
  for (const section of [world.sections.at(-1)!, ...world.sections.slice(0, 2)]) {
    const kit = new DecorKit(boxSite(undefined, tier));
    const placer = new SectionPlacer({ world, groundAt, shelf: kit, isLow }, section);
    const sink = eggSink(new Group());
    sink.group.position.set(world.route.pointAt(section.a).x, 0, world.route.pointAt(section.a).z);
    const run = <T>(steps: Generator<unknown, T, undefined>) => {
      const runner = new StepRunner(steps);
      runner.runUntil(Infinity);
      return runner.result!;
    };
    run(placer.takeGround());
    run(placeRaces(placer, sink));
    const set = new PeopleSet(world.theme.id);
    for (const person of placer.people) set.stand(person);
    for (const { points, speedMs, key } of run(villageWalks(placer)))
      set.walk(walkPath(points, walkStepM, groundAt), speedMs, key);
    run(set.build(sink, kit, isLow ? "low" : "medium", figures));
    sinks.push(sink);
  }
  await new Promise((done) => {
    setTimeout(done, 3000);
  });
  return sinks;
}

bench("people at a finish", async ({ count, time }) => {
  const usual = currentQuality();
  for (const [tier, budget] of [
    ["low", 8],
    ["medium", 20],
    ["high", 50],
  ] as const) {
    setCurrentQuality(qualityPreset(tier, false));
    const sinks = await finish(tier);
    const { x, z, alt, dirX, dirZ } = world.route.pointAt(world.route.length - 40);
    const camera = new PerspectiveCamera(60, 16 / 9, 0.3, 3000);
    camera.position.set(x, alt + 2, z);
    camera.lookAt(x + 40 * dirX, alt + 2, z + 40 * dirZ);
    camera.layers.enable(unmirroredLayer);
    camera.updateMatrixWorld();
    const scene = new Scene().add(...sinks.map(({ group }) => group));
    let timeS = 0;
    const frame = () => {
      peopleBudget.see(camera);
      timeS += 1 / 60;
      for (const { animators } of sinks) for (const animate of animators) animate(timeS);
    };
    frame();
    const renderer = countingRenderer();
    renderer.render(scene, camera);
    let casting = 0;
    scene.traverseVisible((object) => {
      if (object.castShadow) casting++;
    });
    // Whatever casts shadows is drawn into two shadow maps as well.
    count(`draw calls on ${tier}`, renderer.info.render.calls + 2 * casting, budget);
    count(`triangles on ${tier}`, renderer.info.render.triangles);
    time(`a frame on ${tier}`, frame);
    count(`bytes in a frame on ${tier}`, bytesPerCall(frame), 300);
    for (const { owned } of sinks) owned.dispose();
  }
  setCurrentQuality(usual);
});
