import { BufferAttribute, CircleGeometry, Color, Group, Matrix4, Mesh, type MeshStandardMaterial, RepeatWrapping, type Vector3 } from "three";
import { Disposer } from "../../../core/disposer";
import { clamp } from "../../../core/numbers";
import { currentQuality } from "../../quality/preset";
import type { Box, WorldLayout } from "../../records";
import { boxAround, boxDistance } from "../../space/cells";
import type { WorldTextureSet } from "../../terrain/surface/worldTextures";
import type { WeatherLighting } from "../weather/records";
import { windUniforms } from "../weather/windUniforms";
import type { WaterKind, WaterUniforms } from "./records";
import { waterLightFactors } from "./shading/waterLight";
import { waterLook } from "./shading/waterLook";
import { iceMaterial, waterMaterial } from "./shading/waterMaterial";
import { lakeDiscGeometry } from "./surfaces/lakeDisc";
import { riverRibbon } from "./surfaces/riverRibbon";
import { seaStrip } from "./surfaces/seaStrip";

const buildM = 1100;
const keepM = 1450;
const stepM = 40;

/** Water that is there only while somebody is near. */
interface WaterFeature { box: Box; make: () => Mesh; mesh?: Mesh }

/** All open water of a world. Its mirror is still missing, and so are rocks off the coast. */
export class WaterSystem {
  readonly group = new Group();
  readonly features: WaterFeature[] = [];
  readonly #uniforms: WaterUniforms;
  readonly #materials = new Map<WaterKind, MeshStandardMaterial>();
  readonly #owned = new Disposer();
  #lastX = 1e9;
  #lastZ = 1e9;

  constructor(private readonly world: WorldLayout, { waterNormals }: Pick<WorldTextureSet, "waterNormals">, sunDir: Vector3) {
    this.group.name = "water";
    const normals = this.#owned.own(waterNormals.clone());
    normals.wrapS = normals.wrapT = RepeatWrapping;
    const { uWindStrength, uWindDir } = windUniforms;
    this.#uniforms = {
      uWTime: { value: 0 }, uWind: uWindStrength, uWindDir, uWet: { value: 0 }, uWLamp: { value: 0 }, uWSun: { value: new Color(0xFFF4E0) }, uWSpec: { value: 1 },
      uMoonCol: { value: new Color(0) }, uMoonDir: { value: sunDir }, tWN: { value: normals }, tMirror: { value: null }, uMirrorMat: { value: new Matrix4() },
      uMirrorY: { value: 0 }, uMirrorOn: { value: 0 },
    };
    this.#addSea();
    this.#addRivers();
    this.#addPonds();
    this.#addLakes();
  }

  get loadedCount(): number { return this.features.filter(({ mesh }) => mesh).length; }

  /** Builds what is near and frees what is far. */
  stream(x: number, z: number, force = false): void {
    if (!force && Math.hypot(x - this.#lastX, z - this.#lastZ) < stepM) return;
    this.#lastX = x;
    this.#lastZ = z;
    for (const feature of this.features) {
      const away = boxDistance(feature.box, x, z);
      if (!feature.mesh && away < buildM) {
        feature.mesh = feature.make();
        feature.mesh.receiveShadow = true;
        this.group.add(feature.mesh);
      } else if (feature.mesh && away > keepM) {
        free(feature);
      }
    }
  }

  update(time: number): void {
    this.#uniforms.uWTime.value = time;
  }

  setReflections(_on: boolean): void {}

  setLighting(lighting: WeatherLighting): void {
    const { uWSun, uWSpec, uMoonCol, uWet, uWLamp } = this.#uniforms;
    const { glint, spec, moon } = waterLightFactors(lighting, lighting.time === "night");
    uWSun.value.set(lighting.sunColor).multiplyScalar(glint);
    uWSpec.value = spec;
    uMoonCol.value.set(lighting.sunColor).multiplyScalar(moon);
    uWet.value = clamp(lighting.precip === "rain" ? Math.max(lighting.wet, 0.6) : 0.6 * lighting.wet, 0, 1);
    uWLamp.value = clamp(lighting.lampGlow, 0, 1);
  }

  dispose(): void {
    for (const feature of this.features) free(feature);
    this.#owned.dispose();
    this.group.clear();
  }

  /** One for each kind. */
  #material(kind: WaterKind): MeshStandardMaterial {
    const known = this.#materials.get(kind);
    if (known) return known;
    const { theme, def } = this.world;
    const isCity = def.city !== undefined;
    const layers = { low: 1, medium: 2, high: 3, ultra: 3 }[currentQuality().tier];
    const look = waterLook(kind, theme, isCity);
    const material = this.#owned.own(theme.water.ice
      ? iceMaterial(new Color(kind === "lake" ? theme.water.deep : theme.water.shallow))
      : waterMaterial({ kind, layers, mirror: false, lamps: kind === "river" && isCity }, look, this.#uniforms));
    this.#materials.set(kind, material);
    return material;
  }

  /** Always there. */
  #addSea(): void {
    const { coast, theme, route } = this.world;
    if (!coast || theme.water.ice) return;
    const origin = [route.xs[0], route.zs[0]] as const;
    const sea = placed(new Mesh(this.#owned.own(seaStrip(this.world, coast, origin)), this.#material("sea")), origin[0], 0, origin[1]);
    sea.receiveShadow = true;
    this.group.add(sea);
  }

  #addRivers(): void {
    const { field } = this.world;
    for (let river = 0; river < field.riverCount; river++) {
      this.features.push({
        box: field.riverBox(river),
        make: () => {
          const path = field.riverPath(river);
          const origin = [path.xs[0], path.zs[0]] as const;
          return placed(new Mesh(riverRibbon(path, field.riverWidth(river), origin), this.#material("river")), origin[0], 0, origin[1]);
        },
      });
    }
  }

  #addPonds(): void {
    const { field } = this.world;
    for (const [pond, { x, z, r }] of field.opt.ponds.entries()) {
      const radius = r + 14;
      this.features.push({
        box: boxAround(x, z, radius),
        make: () => {
          const disc = new CircleGeometry(radius, 48).rotateX(-Math.PI / 2);
          addShore(disc, r);
          return placed(new Mesh(disc, this.#material("pond")), x, field.pondLevel(pond), z);
        },
      });
    }
  }

  #addLakes(): void {
    for (const { x, z, r, level, sea } of this.world.lakes) {
      if (sea) continue;
      const radius = 1.2 * r;
      this.features.push({
        box: boxAround(x, z, radius),
        make: () => {
          const disc = lakeDiscGeometry(radius);
          addShore(disc, r);
          return placed(new Mesh(disc, this.#material("lake")), x, level, z);
        },
      });
    }
  }
}

/** Metres from the shore of a round water, negative below the land. */
function addShore(disc: ReturnType<typeof lakeDiscGeometry>, radius: number): void {
  const { position } = disc.attributes;
  disc.setAttribute("aShore", new BufferAttribute(Float32Array.from({ length: position.count }, (_, i) => radius - Math.hypot(position.getX(i), position.getZ(i))), 1));
}

function placed(mesh: Mesh, x: number, y: number, z: number): Mesh {
  mesh.position.set(x, y, z);
  return mesh;
}

function free(feature: WaterFeature): void {
  feature.mesh?.removeFromParent();
  feature.mesh?.geometry.dispose();
  feature.mesh = undefined;
}
