import { Group, type Material, Mesh } from "three";
import { Disposer } from "../../core/disposer";
import { optional, type Steps } from "../../core/steps";
import type { HeightAt, SectionPiece, SightData } from "../landscape/buildSite";
import type { WorldLayout, WorldSection } from "../records";
import { lampSpots } from "../nature/lamps/lampSpots";
import { frameDeadline } from "../scenery/stone/frameDeadline";
import { shopLights } from "./glow/shopLights";
import type { GroundPlace } from "./glow/streetGlow";
import { buildBackgroundBlocks } from "./houses/backgroundBlocks";
import type { CityKit } from "./kit";
import { ColorMeshBuilder } from "./mesh/colorMeshBuilder";
import type { InstancePlacement } from "./placements";
import type { CityDisposable, CityExtrasContext, CityMover, Roaming } from "./records";
import { buildBanks } from "./section/banks";
import { buildCityExtras } from "./section/extras";
import { buildFronts } from "./section/fronts";
import { buildSites } from "./section/sites";
import { buildChunks, placeLamps, placeTrees } from "./section/streetMeshes";
import { streetBlocks } from "./sites/streetBlocks";
import { ensureTramLines, tramStretchOf } from "./sites/tramLines";
import { buildStreetLife } from "./street/buildStreetLife";
import { CityDetailChunks } from "./street/cityDetailChunks";
import { runTram } from "./street/runTram";
import type { StreetLifeOut } from "./street/streetLifeContext";

/** What belongs to the whole city rather than to a section. */
export interface CityWide {
  kit: CityKit;
  heightAt: HeightAt;
  roaming: Roaming;
}

/**
 * Builds all that a city shows beside one section of its road, which is at most 1 km long. If the work is given up
 * half-way, all that was made is freed.
 */
export function* buildCitySection(
  world: WorldLayout,
  section: WorldSection,
  { kit, heightAt, roaming }: CityWide,
): Steps<SectionPiece> {
  const group = Object.assign(new Group(), { name: "city" });
  const owned = new Disposer();
  const disposables: CityDisposable[] = [];
  const movers: CityMover[] = [];
  const late = frameDeadline();
  // Frees whatever has been put into the list by then.
  owned.defer(() => {
    for (const one of disposables) one.dispose();
  });
  let isDone = false;
  try {
    for (const i of [section.i, section.i - 1, section.i + 1]) {
      if (!world.sections[i]) continue;
      yield* ensureTramLines(world, i);
      yield;
    }
    const out: StreetLifeOut = {
      walk: new ColorMeshBuilder(kit.isPlain),
      chunks: new CityDetailChunks(world, section, kit.isPlain),
      trees: [],
      lamps: [],
      oldLamps: [],
    };
    const main = new ColorMeshBuilder(kit.isPlain);
    const glass = new ColorMeshBuilder(kit.isPlain);
    const context: CityExtrasContext = {
      w: world,
      sec: section,
      heightAt,
      kit,
      group,
      disposables,
      movers,
      late,
      roaming,
    };

    const spare = (what: string, start: () => Steps<unknown>) =>
      optional(`Section ${section.i} does without ${what}`, start);
    const masses = new ColorMeshBuilder();
    yield* spare("some houses along its streets", () =>
      buildFronts(context, { main, glass, walk: out.walk, masses }, out.chunks),
    );
    yield;
    yield* spare("blocks behind its houses", () =>
      buildBackgroundBlocks(world, section, heightAt, { main, walk: out.walk }, late),
    );
    yield;
    yield* buildSites(context);
    const bankTrees: InstancePlacement[] = [];
    yield* spare("its promenade", () => buildBanks(context, bankTrees));
    yield* buildCityExtras(context);
    yield;
    yield* spare("life in its streets", () =>
      buildStreetLife(world, section, heightAt, out, streetBlocks(world, section.a - 120, section.b + 120), late),
    );

    const shops: GroundPlace[] = out.chunks.list.flatMap(({ lights }) => lights);
    const addMerged = function* (
      name: string,
      builder: ColorMeshBuilder,
      material: Material,
      castShadow: boolean,
      sight: SightData["sight"],
    ): Steps {
      if (builder.empty) return;
      const geometry = owned.own(yield* builder.geometrySteps(true));
      yield;
      shops.push(...shopLights(geometry));
      const mesh = new Mesh(geometry, material);
      Object.assign(mesh.userData as SightData, { sight });
      group.add(Object.assign(mesh, { name, castShadow, receiveShadow: true, matrixAutoUpdate: false }));
    };
    yield* addMerged("city-stadt", main, kit.facade, true, owned.own(yield* masses.geometrySteps(false)));
    yield;
    yield* addMerged("city-glas", glass, kit.glass, true, null);
    yield;
    yield* addMerged("city-gehweg", out.walk, kit.ground, false, null);
    yield;
    placeTrees([...out.trees, ...bankTrees], out.chunks);
    placeLamps(context, out);
    yield* spare("small things and people", () => buildChunks(context, out.chunks));
    owned.defer(
      kit.streetGlow.add({ lamps: lampSpots(group).map(({ head: { x, z }, foot: { y } }) => ({ x, y, z })), shops }),
    );
    yield;
    const line = tramStretchOf(world, section.i);
    if (line) movers.push(runTram(world, kit, line, group));
    isDone = true;
    return {
      group,
      update(timeS) {
        for (const mover of movers) mover.update(timeS);
      },
      dispose: () => owned.dispose(),
    };
  } finally {
    if (!isDone) owned.dispose();
  }
}
