import { Group, Mesh } from "three";
import { optional, type Steps } from "../../../core/steps";
import { sectionIndexAt } from "../../landscape/worldSections";
import { buildCityChurches } from "../churches/plaza/buildCityChurches";
import { buildCityEggs } from "../eggs/buildCityEggs";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import type { CityExtrasContext } from "../records";
import { buildRiverside } from "../river/promenades/buildRiverside";
import { isCologne } from "../sites/cologne";
import { arenaSpec } from "../sites/skyline";
import { arenaShape } from "../skyline/arena";
import { buildSkylineBlocks, skylineSpecs } from "../skyline/skylineBlocks";

/**
 * Builds what an ordinary town lacks: the churches and their square, the far bank, the riverside, and little scenes to
 * find.
 */
export function* buildCityExtras(context: CityExtrasContext): Steps {
  for (const build of [buildCityChurches, buildSkylineAndArena, buildRiverside, buildCityEggs]) {
    yield* optional(`Section ${context.sec.i} does without ${build.name}`, () => build(context));
    yield;
  }
}

/** Builds the arena and the skyline across the river, each with the section of road from which riders see it. */
export function* buildSkylineAndArena({ w, sec, heightAt, kit, group, disposables, late }: CityExtrasContext): Steps {
  if (!isCologne(w)) return;
  const add = function* (
    name: string,
    builder: ColorMeshBuilder,
    material: Mesh["material"],
    withAtlas: boolean,
    castShadow: boolean,
  ): Steps {
    if (builder.empty) return;
    const geometry = yield* builder.geometrySteps(withAtlas);
    disposables.push(geometry);
    const mesh = Object.assign(new Mesh(geometry, material), {
      name,
      castShadow,
      receiveShadow: true,
      matrixAutoUpdate: false,
    });
    mesh.userData.sight = null;
    group.add(Object.assign(new Group(), { name }).add(mesh));
  };
  if (sectionIndexAt(w, arenaSpec.bauD) === sec.i) {
    yield* add("city-arena", arenaShape(heightAt(arenaSpec.x, arenaSpec.z)), kit.plain, false, true);
    yield;
  }
  for (const spec of skylineSpecs) {
    if (sectionIndexAt(w, spec.bauD) !== sec.i) continue;
    const builder = new ColorMeshBuilder();
    yield* buildSkylineBlocks(w, heightAt, late, spec, builder, kit.isPlain);
    yield* add(spec.name, builder, kit.facade, true, false);
    yield;
  }
}
