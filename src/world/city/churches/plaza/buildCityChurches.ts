import { LOD } from "three";
import type { Steps } from "../../../../core/steps";
import { sectionIndexAt } from "../../../landscape/worldSections";
import { disposeGeometries } from "../../../mesh/disposeGeometries";
import { churchMaterials } from "../../../scenery/stone/churchMaterials";
import type { CityExtrasContext } from "../../records";
import { type ChurchSite, plazaFrame, stApostelnSite, stKunibertSite } from "../../sites/plaza";
import { buildStAposteln, buildStKunibert, type ChurchBuild } from "../romanesque/buildChurch";
import { buildPlaza } from "./buildPlaza";

const simpleFromM = 600;

/** The cathedral's square, and the churches that have no site of their own on the route. */
export function* buildCityChurches(context: CityExtrasContext): Steps {
  const { w, sec } = context;
  const frame = plazaFrame(w);
  if (!frame) return;
  if (sectionIndexAt(w, frame.at) === sec.i) {
    yield* buildPlaza(context, frame);
    yield;
  }
  for (const [name, site, build] of [
    ["city-st-kunibert", stKunibertSite(w), buildStKunibert],
    ["city-st-aposteln", stApostelnSite(w), buildStAposteln],
  ] as const) {
    if (!site || sectionIndexAt(w, site.at) !== sec.i) continue;
    yield* placeChurch(context, name, build, site);
    yield;
  }
}

export function* placeChurch(
  { group, heightAt, disposables }: CityExtrasContext,
  name: string,
  build: ChurchBuild,
  { x, z, rot }: Pick<ChurchSite, "x" | "z" | "rot">,
): Steps {
  yield* churchMaterials();
  yield;
  const lod = Object.assign(new LOD(), { name });
  disposables.push({
    dispose: () => {
      disposeGeometries(lod);
    },
  });
  lod.addLevel(build("high"), 0);
  yield;
  lod.addLevel(build("low"), simpleFromM, 0.1);
  lod.position.set(x, heightAt(x, z) - 0.4, z);
  lod.rotation.y = -rot;
  group.add(lod);
}
