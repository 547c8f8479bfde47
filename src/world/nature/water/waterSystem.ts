import {
  BufferAttribute,
  type BufferGeometry,
  CircleGeometry,
  Color,
  FogExp2,
  Group,
  Mesh,
  Scene,
  type Vector3,
  type WebGLRenderer,
} from "three";
import { Disposer } from "../../../core/disposer";
import { clamp } from "../../../core/numbers";
import { type Steps, StepRunner } from "../../../core/steps";
import { currentQuality } from "../../quality/preset";
import type { Box, CoastProfile, LayoutLake, WorldLayout } from "../../records";
import { routeLandmarks } from "../../scenery/landmarks/siting/routeLandmarks";
import { boxAround, boxDistance } from "../../space/cells";
import { lakeReachM, pondReachM } from "../../terrain/shoreRims";
import type { WorldTextureSet } from "../../terrain/surface/worldTextures";
import { currentAtmosphere } from "../air/atmosphere";
import type { WeatherLighting } from "../weather/records";
import type { WaterKind } from "./records";
import { waterLightFactors, waterLightFromColour } from "./shading/waterLight";
import { mirrorScaleForTier } from "./shading/waterVariant";
import { heldByWeir } from "./surfaces/backwater";
import { farWoodsSteps, hasFarWoods } from "./surfaces/farWoods";
import { lakeDiscGeometry } from "./surfaces/lakeDisc";
import { riverLevelNear, type RiverPath, riverRibbon } from "./surfaces/riverRibbon";
import { buildSeaStacks, foamAround } from "./surfaces/seaStacks";
import { seaStrip } from "./surfaces/seaStrip";
import { ShoreDepths } from "./surfaces/shoreDepths";
import { WorldLake } from "./surfaces/worldLake";
import { WaterMaterials } from "./waterMaterials";
import { WaterMirror } from "./waterMirror";

/**
 * Metres within which water is built, and beyond which it is freed. The gap keeps it from being built and freed in
 * turns.
 */
const buildM = 1100;
const keepM = 1450;
const mirrorM = 700;
const stepM = 40;
const shoreBudgetMs = 0.6;
const daylight = 0xfff4e0;

/** Water that is there only while somebody is near. */
interface WaterFeature {
  box: Box;
  make: () => Mesh;
  mesh?: Mesh;
  /** Builds the woods around a wide lake, which are seen only across its water and in its mirror image. */
  makeWoods?: () => Steps<Mesh>;
  woods?: StepRunner<Mesh>;
  /** Altitude of the water near a place, at which it mirrors. Missing for ponds: they don't mirror. */
  level?: (x: number, z: number) => number;
}

/** All open water of a world, and the rocks off its coast. */
export class WaterSystem {
  readonly group = new Group();
  readonly features: WaterFeature[] = [];
  readonly #materials: WaterMaterials;
  readonly #shores = new ShoreDepths();
  readonly #owned = new Disposer();
  /**
   * All surfaces of water, hidden while the mirror is drawn. Rocks in the sea aren't among them, since water mirrors
   * them.
   */
  readonly #surfaces = new Group();
  readonly #mirror: WaterMirror;
  readonly #worldLake: WorldLake | undefined;
  readonly #sample = this.#owned.own(new CircleGeometry(1, 3));
  readonly #prepared = new Set<WaterKind | "woods">();
  #lastX = 1e9;
  #lastZ = 1e9;
  #hasLampGlow = false;
  #isGrowing = false;

  constructor(
    private readonly world: WorldLayout,
    { waterNormals }: Pick<WorldTextureSet, "waterNormals">,
    sunDir: Vector3,
    reflections = false,
  ) {
    const {
      theme: { water },
      coast,
      waterLevel,
      bounds,
    } = world;
    this.group.name = "water";
    this.group.addEventListener("added", () => {
      const scene = this.group.parent;
      if (scene instanceof Scene)
        scene.onBeforeRender = (renderer, _, camera) => {
          if (this.group.parent === scene) this.#mirror.draw(renderer, scene, camera);
        };
    });
    const materials = (this.#materials = this.#owned.own(new WaterMaterials(world, waterNormals, sunDir)));
    this.#mirror = this.#owned.own(new WaterMirror(materials.uniforms, this.#surfaces));
    if (coast && !water.ice) this.#addSea(coast);
    this.#addRivers();
    this.#addPonds();
    this.#addLakes();
    if (waterLevel !== null) {
      const plain = materials.of("lake");
      if (!water.ice) plain.opacity = 0.93;
      this.#worldLake = this.#owned.own(
        new WorldLake(this.#surfaces, waterLevel, bounds, plain, {
          normals: materials.uniforms.tWN.value,
          sunDir,
          sunColor: new Color(),
          waterColor: new Color(water.deep).multiplyScalar(0.55),
        }),
      );
    }
    if (this.#worldLake || this.#surfaces.children.length > 0) this.group.add(this.#surfaces);
    this.setSunColor(new Color(daylight));
    if (this.#worldLake) this.setReflections(reflections);
  }

  get loadedCount(): number {
    return this.features.filter(({ mesh }) => mesh).length;
  }

  /** Builds what is near, frees what is far, and chooses the water that mirrors. */
  stream(x: number, z: number, force = false): void {
    if (!force && Math.hypot(x - this.#lastX, z - this.#lastZ) < stepM) return;
    this.#lastX = x;
    this.#lastZ = z;
    let nearestM = this.#toSea(x, z);
    let level = this.world.coast?.level;
    for (const feature of this.features) {
      const awayM = boxDistance(feature.box, x, z);
      if (!feature.mesh && awayM < buildM) this.#build(feature);
      else if (feature.mesh && awayM > keepM) this.#free(feature);
      if (!feature.mesh || !feature.level || awayM >= nearestM) continue;
      nearestM = awayM;
      level = feature.level(x, z);
    }
    this.#mirror.level = nearestM < mirrorM ? level : undefined;
    // Only a world's first call is forced: the world starts with finished shores and woods.
    if (!force) return;
    this.#shores.refine(Infinity);
    while (this.#isGrowing) this.#growWoods(Infinity);
  }

  update(time: number): void {
    this.#materials.uniforms.uWTime.value = time;
    this.#worldLake?.update(time);
    this.#mirror.update();
    this.#shores.refine(shoreBudgetMs);
    if (this.#isGrowing) this.#growWoods(shoreBudgetMs);
  }

  /** Switches reflections on or off, as fine as the current quality allows. Ice mirrors nothing. */
  setReflections(on: boolean): void {
    const { tier } = currentQuality();
    const isMirrored = on && !this.world.theme.water.ice;
    const scale = isMirrored && !this.#worldLake ? mirrorScaleForTier(tier) : 0;
    this.#mirror.setScale(scale, tier === "ultra" ? 1 : 2);
    this.#materials.fit(scale > 0);
    this.#worldLake?.show(isMirrored);
  }

  /** Takes the light from weather that brings its own sky. */
  setLighting(lighting: WeatherLighting): void {
    this.#applyLight(new Color(lighting.sunColor), waterLightFactors(lighting, lighting.time === "night"));
    this.setWeather(lighting.wet, lighting.precip, lighting.lampGlow);
  }

  /**
   * Sets how wet it is and how brightly lamps glitter on the water. Until `lampGlow` is given once, the lamps'
   * brightness follows from the sun's colour.
   */
  setWeather(wet: number, precip: WeatherLighting["precip"], lampGlow?: number): void {
    const { uWet, uWLamp } = this.#materials.uniforms;
    uWet.value = clamp(precip === "rain" ? Math.max(wet, 0.6) : 0.6 * wet, 0, 1);
    if (lampGlow === undefined) return;
    this.#hasLampGlow = true;
    uWLamp.value = clamp(lampGlow, 0, 1);
  }

  /** Takes the light from the sun's colour, in worlds that keep the sky of their theme. */
  setSunColor(color: Color, dim = 0): void {
    const { isMoonlight, ...sky } = waterLightFromColour(color, dim);
    this.#applyLight(color, waterLightFactors(sky, isMoonlight));
  }

  dispose(): void {
    for (const feature of this.features) this.#free(feature);
    this.#owned.dispose();
    this.#surfaces.clear();
    this.group.clear();
  }

  #applyLight(color: Color, { glint, spec, moon, night }: ReturnType<typeof waterLightFactors>): void {
    const { uWSun, uWSpec, uMoonCol, uWLamp } = this.#materials.uniforms;
    if (!this.#hasLampGlow) uWLamp.value = night;
    uWSun.value.copy(color).multiplyScalar(glint);
    uWSpec.value = spec;
    uMoonCol.value.copy(color).multiplyScalar(moon);
    this.#worldLake?.setSun(color.clone().multiplyScalar(spec));
  }

  /**
   * Metres from the road near a place to the coast line: 400 far from the road, infinite in worlds without open sea.
   */
  #toSea(x: number, z: number): number {
    const { coast, field, theme } = this.world;
    if (!coast || theme.water.ice) return Infinity;
    const sample = field.nearestIdx(x, z);
    return sample < 0 ? 400 : field.flatR + 8 + coast.extra[sample];
  }

  #build(feature: WaterFeature): void {
    const mesh = (feature.mesh = feature.make());
    this.#surfaces.add(mesh);
    if (!feature.makeWoods) return;
    feature.woods = new StepRunner(feature.makeWoods());
    this.#isGrowing = true;
  }

  /** Works on the woods around one lake for about `budgetMs`. */
  #growWoods(budgetMs: number): void {
    const growing = this.features.find(({ woods }) => woods && !woods.result)?.woods;
    if (growing?.runUntil(performance.now() + budgetMs)) this.group.add(growing.result!);
    this.#isGrowing = growing !== undefined;
  }

  #free(feature: WaterFeature): void {
    if (!feature.mesh) return;
    const { geometry } = feature.mesh;
    feature.mesh.removeFromParent();
    this.#shores.drop(geometry);
    geometry.dispose();
    feature.mesh = undefined;
    feature.woods?.dispose();
    feature.woods?.result?.removeFromParent();
    feature.woods?.result?.geometry.dispose();
    feature.woods = undefined;
  }

  #surface(geometry: BufferGeometry, kind: WaterKind, x: number, y: number, z: number): Mesh {
    const mesh = Object.assign(new Mesh(geometry, this.#materials.of(kind)), {
      receiveShadow: true,
      onBeforeRender: this.#beforeDraw,
    });
    mesh.position.set(x, y, z);
    return mesh;
  }

  *#farWoods(lake: LayoutLake, number: number): Steps<Mesh> {
    const { x, z, level } = lake;
    const woods = Object.assign(new Mesh(yield* farWoodsSteps(this.world, lake, number), this.#materials.farWoods()), {
      name: "far-woods",
      onBeforeRender: this.#beforeDraw,
    });
    woods.position.set(x, level, z);
    return woods;
  }

  readonly #beforeDraw = (_: WebGLRenderer, scene: Scene): void => {
    if (scene.fog instanceof FogExp2) this.#materials.followFog(scene.fog);
  };

  /** Adds the sea. It is always there, and drawn from the world's first frame on. */
  #addSea(coast: CoastProfile): void {
    const {
      world,
      world: {
        route: { xs, zs },
      },
    } = this;
    const strip = this.#owned.own(seaStrip(world, coast, [xs[0], zs[0]]));
    this.#surfaces.add(Object.assign(this.#surface(strip, "sea", xs[0], 0, zs[0]), { name: "sea" }));
    this.#prepare("sea");
    const stacks = buildSeaStacks(world, coast);
    if (!stacks) return;
    const foam = foamAround(stacks, coast.level, world.def.seed, this.#materials.uniforms.uWTime);
    this.group.add(stacks);
    this.#surfaces.add(foam);
    for (const part of [stacks, foam].flatMap((mesh) => [mesh, mesh.geometry, mesh.material])) this.#owned.own(part);
  }

  #addRivers(): void {
    const { field } = this.world;
    for (let river = 0; river < field.riverCount; river++) {
      const path: RiverPath = field.riverPath(river);
      const [x, z] = [path.xs[0], path.zs[0]];
      this.#add("river", {
        box: field.riverBox(river),
        level: (px, pz) => riverLevelNear(path, px, pz),
        make: () => this.#surface(riverRibbon(this.#heldBack(path), field.opt.rivers[river], [x, z]), "river", x, 0, z),
      });
    }
  }

  #heldBack(path: RiverPath): RiverPath {
    const { world } = this;
    return routeLandmarks(world.def.id, world)
      .filter(({ kind }) => kind === "wehr")
      .reduce(heldByWeir, path);
  }

  #addPonds(): void {
    const { field } = this.world;
    for (const [pond, { x, z, r }] of field.opt.ponds.entries()) {
      const radius = pondReachM(r);
      this.#add("pond", {
        box: boxAround(x, z, radius),
        make: () =>
          this.#surface(
            withShore(new CircleGeometry(radius, 48).rotateX(-Math.PI / 2), r),
            "pond",
            x,
            field.pondLevel(pond),
            z,
          ),
      });
    }
  }

  #addLakes(): void {
    const { field, lakes } = this.world;
    const { isEven, curtainM } = currentAtmosphere();
    // Fog, rain and snow hide the far shore.
    const isFarShoreSeen = !isEven && !curtainM;
    for (const [number, lake] of lakes.filter(({ sea }) => !sea).entries()) {
      const { x, z, r, level, depth } = lake;
      const hasWoods = isFarShoreSeen && hasFarWoods(this.world, lake);
      if (hasWoods) this.#prepare("woods");
      const radius = lakeReachM(r);
      this.#add("lake", {
        box: boxAround(x, z, radius),
        level: () => level,
        make: () => {
          const disc = withShore(lakeDiscGeometry(radius), r);
          const { position } = disc.attributes;
          // Metres from the shore for each metre of depth, as if the bed fell evenly.
          const perMetre = (0.14 * r) / Math.max(1, depth);
          this.#shores.measure(
            disc,
            (i) => (level - field.heightAt(x + position.getX(i), z + position.getZ(i))) * perMetre,
          );
          return this.#surface(disc, "lake", x, level, z);
        },
        makeWoods: hasWoods && currentQuality().tier !== "low" ? () => this.#farWoods(lake, number) : undefined,
      });
    }
  }

  #add(kind: WaterKind, feature: WaterFeature): void {
    this.features.push(feature);
    this.#prepare(kind);
  }

  /**
   * Adds a hidden sample of a kind of water, so that its shader is compiled with the world's, long before such water
   * comes into view or changes its look.
   */
  #prepare(kind: WaterKind | "woods"): void {
    if (this.#prepared.has(kind)) return;
    this.#prepared.add(kind);
    const material = kind === "woods" ? this.#materials.farWoods() : this.#materials.ahead(kind);
    this.#surfaces.add(Object.assign(new Mesh(this.#sample, material), { visible: false, receiveShadow: true }));
  }
}

/** Gives a round surface the metres from the shore at each vertex, negative below the land. */
function withShore(disc: BufferGeometry, radius: number): BufferGeometry {
  const { position } = disc.attributes;
  return disc.setAttribute(
    "aShore",
    new BufferAttribute(
      Float32Array.from({ length: position.count }, (_, i) => radius - Math.hypot(position.getX(i), position.getZ(i))),
      1,
    ),
  );
}
