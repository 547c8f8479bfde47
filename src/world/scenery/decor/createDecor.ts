import { Disposer } from "../../../core/disposer";
import type { Steps } from "../../../core/steps";
import type { BuildSite, SectionBuilder } from "../../landscape/buildSite";
import { placeEggs } from "../eggs/routeEggs";
import { HerdShapes } from "../herds/herdShapes";
import { addPeopleSample } from "../people/peopleSample";
import { mowVillages } from "../villages/lawns";
import { buildDecorSection } from "./buildDecorSection";
import { DecorKit } from "./decorKit";
import { preferLowModels } from "./decorModelNames";

/** What stands beside a road in the country: from lamps and houses to herds and spectators. */
export function* createDecor(site: BuildSite): Steps<SectionBuilder> {
  const { layout, groundAt, camera } = site;
  const owned = new Disposer();
  let isDone = false;
  try {
    const kit = owned.own(new DecorKit(site, layout.theme.id));
    yield* mowVillages(layout);
    yield* placeEggs(layout, (name) => kit.has(name));
    const shapes = owned.own(new HerdShapes(kit, () => preferLowModels(site.preset)));
    yield* shapes.prepare();
    const sample = kit.samples().add(shapes.sample());
    yield* addPeopleSample(sample, layout.theme.id, preferLowModels(site.preset) ? "low" : "medium", owned);
    isDone = true;
    return {
      group: sample,
      section: (section) => buildDecorSection(layout, section, kit, groundAt, { shapes, eye: camera.position }),
      dispose: () => owned.dispose(),
    };
  } finally {
    if (!isDone) owned.dispose();
  }
}
