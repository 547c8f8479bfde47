import { Group } from "three";
import type { Steps } from "../../../core/steps";
import type { HeightAt, SectionPiece } from "../../landscape/buildSite";
import type { WorldLayout, WorldSection } from "../../records";
import { SectionPlacer } from "../placement/sectionPlacer";
import type { DecorKit } from "./decorKit";
import { buildDecorMeshes } from "./decorMeshes";
import { preferLowModels } from "./decorModelNames";
import { type EggSink, eggSink } from "./eggSink";
import { placeModelHouses } from "./steps/modelHouses";
import { placeVillageLamps } from "./steps/villageLamps";

/** Puts one kind of thing beside a section, and pauses often: a step between two pauses takes a few milliseconds at most. */
export type DecorStep = (placer: SectionPlacer, sink: EggSink, kit: DecorKit) => Steps;

/** In this order: each finds the ground taken by those before it. */
const steps: readonly DecorStep[] = [placeVillageLamps, placeModelHouses];

/** What stands beside one section of a road in the country. */
export function* buildDecorSection(world: WorldLayout, section: WorldSection, kit: DecorKit, groundAt: HeightAt): Steps<SectionPiece> {
  const group = new Group();
  group.name = "decor";
  const { x, z, alt } = world.route.pointAt((section.a + section.b) / 2);
  group.position.set(x, alt, z);
  const sink = eggSink(group);
  let isDone = false;
  try {
    const placer = new SectionPlacer({ world, groundAt, shelf: kit, isLow: preferLowModels() }, section);
    yield* placer.takeGround();
    for (const step of steps) {
      try {
        yield* step(placer, sink, kit);
      } catch (error) {
        console.warn(`Section ${section.i} does without ${step.name}`, error);
      }
    }
    yield* buildDecorMeshes(kit, [...placer.placed, ...placer.animals], sink);
    for (const animate of sink.animators) animate(0);
    isDone = true;
  } finally {
    if (!isDone) freeSink(sink);
  }
  return { group, update: (timeS) => { for (const animate of sink.animators) animate(timeS); }, dispose: () => freeSink(sink) };
}

function freeSink({ still, decal, owned }: EggSink): void {
  for (const geometry of [...still, ...decal]) geometry.dispose();
  owned.dispose();
}
