import { Group, type Vector3 } from "three";
import type { Steps } from "../../../core/steps";
import type { HeightAt, SectionPiece } from "../../landscape/buildSite";
import type { WorldLayout, WorldSection } from "../../records";
import type { HerdKit } from "../herds/herdKit";
import { HerdSpots } from "../herds/herdSpots";
import { SectionPlacer } from "../placement/sectionPlacer";
import type { DecorKit } from "./decorKit";
import { buildDecorMeshes } from "./decorMeshes";
import { preferLowModels } from "./decorModelNames";
import { type EggSink, eggSink } from "./eggSink";
import { buildFloating } from "./floatingMeshes";
import { addFootShades } from "./footShades";
import { endLowThings } from "./lowThings";
import { placeDecor } from "./placeDecor";

/** The shapes of all animals, and the place of the ride's camera: animals near to it move. */
export interface LivingHerds {
  shapes: HerdKit;
  eye: Readonly<Vector3>;
}

/** What stands beside one section of a road in the country. */
export function* buildDecorSection(
  world: WorldLayout,
  section: WorldSection,
  kit: DecorKit,
  groundAt: HeightAt,
  herds: LivingHerds,
): Steps<SectionPiece> {
  const group = new Group();
  group.name = "decor";
  const { x, z, alt } = world.route.pointAt((section.a + section.b) / 2);
  group.position.set(x, alt, z);
  const sink = eggSink(group);
  let isDone = false;
  try {
    const placer = new SectionPlacer({ world, groundAt, shelf: kit, isLow: preferLowModels(kit.site.preset) }, section);
    yield* placeDecor(placer, sink, kit);
    yield* new HerdSpots(herds.shapes, sink, placer.isLow ? undefined : herds.eye).build(placer.animals);
    yield* addFootShades(placer, sink, kit.site.preset.shadowMapSize > 0);
    yield* buildDecorMeshes(kit, placer.placed, sink);
    yield* buildFloating(kit, placer.afloat, sink);
    endLowThings(sink, herds.eye);
    const { animators } = sink;
    const update = (timeS: number) => {
      for (let i = 0; i < animators.length; i++) animators[i](timeS);
    };
    update(0);
    isDone = true;
    return { group, ...(animators.length > 0 && { update }), dispose: () => freeSink(sink) };
  } finally {
    if (!isDone) freeSink(sink);
  }
}

function freeSink({ still, decal, owned }: EggSink): void {
  for (const geometry of [...still, ...decal]) geometry.dispose();
  owned.dispose();
}
