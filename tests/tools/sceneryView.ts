// Runs in a page: measures villages, farms and finishes of a whole world, on a simulated graphics card that draws
// nothing.
import { type BufferGeometry, type DataTexture, InstancedMesh } from "three";
import { type Steps, whole } from "../../src/core/steps";
import { fullWorld } from "../../src/world/fullWorld";
import type { BuildSite, SectionBuilder, WorldModels } from "../../src/world/landscape/buildSite";
import { buildWorldLayout } from "../../src/world/landscape/worldLayout";
import type { Tier } from "../../src/world/quality/tiers";
import { routeEntryById } from "../../src/world/routes/catalog";
import { seededRandom } from "../../src/world/space/random";
import { PreviewRide } from "../../src/world/view/preview/previewRide";
import { replaceGraphics } from "./countingRenderer";

/**
 * Draw calls and triangles of a frame, shadows included: those of houses, props, animals and people, then (`all…`)
 * those of the whole frame.
 */
export interface SceneryCosts {
  calls: number;
  triangles: number;
  allCalls: number;
  allTriangles: number;
}

/** Time that houses, props, animals and people took to build, over all sections so far. */
export interface BuildTimes {
  sections: number;
  meanMs: number;
  longestStepMs: number;
}

const sceneryGroups = ["buildings", "decor", "city", "city-weit"];
const stepS = 1 / 20;

let ride: PreviewRide;
let prepared: Set<unknown>;
let stepsMs: number[];
let sections: number;
let models: WorldModels;
let decorNames: readonly string[];

/** Loads a world as for a ride. */
export async function open(routeId: string, graphics: Tier): Promise<void> {
  replaceGraphics();
  Math.random = seededRandom(7);
  stepsMs = [];
  sections = 0;
  const layout = buildWorldLayout(routeEntryById(routeId)!);
  const { createBuildings } = fullWorld;
  const decorated = (name: "createDecor" | "createCity") => (site: BuildSite) => {
    models = site.models;
    return timedSections(fullWorld[name](site), true);
  };
  const providers = {
    ...fullWorld,
    createBuildings: (site: BuildSite) => timedSections(createBuildings(site)),
    createDecor: decorated("createDecor"),
    createCity: decorated("createCity"),
  };
  ride = new PreviewRide(document.querySelector("main")!, layout, providers, {
    graphics,
    worldTime: "noon",
    worldWeather: "sun",
  });
  await ride.open(() => {});
  decorNames = whole(fullWorld.decorModelNames(layout, ride.view.profile));
  // Lets the countdown pass.
  for (let i = 0; i < 10; i++) ride.frame(stepS);
  prepared = new Set(ride.view.renderer.info.programs);
}

/** Goes to 10 m before a place, waits until everything around it is built, and rides on to the place. */
export async function rideTo(atM: number): Promise<void> {
  ride.atM = atM - 10;
  await waitForSections();
  for (let i = 0; i < 20; i++) {
    ride.atM += 0.5;
    ride.frame(stepS, 0.5);
  }
  await waitForSections();
}

export async function costsAt(atM: number): Promise<SceneryCosts> {
  await rideTo(atM);
  const {
    scene,
    renderer: { info },
  } = ride.view;
  const reset = info.reset.bind(info);
  info.reset = () => {};
  // Far shadows and mirrors are only drawn in every second frame, so the most of four frames counts.
  const count = () => {
    const most = { calls: 0, triangles: 0 };
    for (let i = 0; i < 4; i++) {
      reset();
      ride.frame(stepS);
      most.calls = Math.max(most.calls, info.render.calls);
      most.triangles = Math.max(most.triangles, info.render.triangles);
    }
    return most;
  };
  const all = count();
  const groups = scene.children.filter(({ name }) => sceneryGroups.includes(name));
  scene.remove(...groups);
  const rest = count();
  scene.add(...groups);
  info.reset = reset;
  return {
    calls: all.calls - rest.calls,
    triangles: all.triangles - rest.triangles,
    allCalls: all.calls,
    allTriangles: all.triangles,
  };
}

/** Megabytes that models, houses, props, animals and people take now, without their copies on the graphics card. */
export function memoryMB(withMovements = true): number {
  const buffers = new Set<ArrayBufferLike>();
  const take = ({ attributes, index }: BufferGeometry) => {
    for (const attribute of [...Object.values(attributes), ...(index ? [index] : [])])
      if ("array" in attribute) buffers.add(attribute.array.buffer);
  };
  for (const name of decorNames) for (const { geometry } of models.get(name)?.parts ?? []) take(geometry);
  for (const group of ride.view.scene.children) {
    if (!sceneryGroups.includes(group.name)) continue;
    group.traverse((object) => {
      if ("geometry" in object) take(object.geometry as BufferGeometry);
      if (object instanceof InstancedMesh) buffers.add(object.instanceMatrix.array.buffer);
      // Texture with the movements of people who walk and cheer.
      const { vat } = (object as { material?: { vat?: DataTexture } }).material ?? {};
      if (vat && withMovements) buffers.add((vat.image.data as Uint16Array).buffer);
    });
  }
  return [...buffers].reduce((sum, { byteLength }) => sum + byteLength, 0) / 1e6;
}

/** Names of the shader programs that were only linked after the countdown. */
export function linked(): string[] {
  const programs = ride.view.renderer.info.programs as unknown as { type: string; cacheKey: string }[];
  return programs
    .filter((program) => !prepared.has(program))
    .map(({ type, cacheKey }) => `${type} ${cacheKey.split(",").at(-1)}`);
}

export function buildTimes(): BuildTimes {
  return { sections, meanMs: stepsMs.reduce((sum, ms) => sum + ms, 0) / sections, longestStepMs: Math.max(...stepsMs) };
}

async function waitForSections(): Promise<void> {
  for (ride.frame(stepS, 0, 500); !ride.view.isComplete; ride.frame(stepS, 0, 500))
    await new Promise((next) => {
      setTimeout(next);
    });
}

function* timedSections(building: Steps<SectionBuilder>, areCounted = false): Steps<SectionBuilder> {
  const builder = yield* building;
  const build = builder.section.bind(builder);
  builder.section = function* (section) {
    if (areCounted) sections++;
    const steps = build(section);
    try {
      for (;;) {
        const startMs = performance.now();
        const step = steps.next();
        stepsMs.push(performance.now() - startMs);
        if (step.done) return step.value;
        yield step.value;
      }
    } finally {
      steps.return(null);
    }
  };
  return builder;
}
