import { BufferGeometry, DirectionalLight, InstancedMesh, type IUniform, type Material, Scene, Texture } from "three";
import { afterEach, expect, it } from "vitest";
import { qualityPreset } from "../quality/preset";
import { CityKit } from "./kit";
import { forInstances } from "./materials/forInstances";
import { modernMaterials } from "./materials/modernMaterials";

const kits: CityKit[] = [];
const newKit = (lampGlow?: IUniform<number>) => {
  const kit = new CityKit({ preset: qualityPreset("high", false), ...(lampGlow && { lampGlow }) });
  kits.push(kit);
  return kit;
};
afterEach(() => {
  for (const kit of kits.splice(0)) kit.dispose();
});

/** A scene whose sun stands as high as the given sine says. */
function sceneWithSun(sine: number): Scene {
  const sun = new DirectionalLight();
  sun.position.set(Math.sqrt(1 - sine ** 2), sine, 0).multiplyScalar(500);
  return new Scene().add(sun);
}

it.each([
  { sine: 1, level: 0 },
  { sine: 0.32, level: 0 },
  { sine: 0.19, level: 0.5 },
  { sine: 0.06, level: 1 },
  { sine: -0.2, level: 1 },
])("lights windows by a sun whose height has the sine $sine", ({ sine, level }) => {
  const kit = newKit();
  kit.updateLight(sceneWithSun(sine));
  expect(kit.night.value).toBeCloseTo(level);
  expect(kit.shared.lit.value).toBeCloseTo(1.45 * level);
});

it("follows the street lamps wherever the sun is, and changes nothing without either", () => {
  const glow = { value: 0.4 };
  const kit = newKit(glow);
  kit.updateLight(sceneWithSun(1));
  expect(kit.night.value).toBe(0.4);
  const other = newKit();
  other.updateLight(new Scene());
  other.updateLight(null);
  expect([other.night.value, other.shared.lit.value]).toEqual([0, 0.05]);
});

it("frees all that it has made, and what others have drawn with it, but not the stone that it shares with landmarks", () => {
  const kit = newKit();
  const group = kit.samples();
  const things = new Set<Material | Texture>([
    kit.shared.atlas,
    kit.shared.mask,
    kit.rhein.zaun.map!,
    modernMaterials().haut,
    forInstances(modernMaterials().haut),
  ]);
  group.traverse((part) => {
    if ("material" in part) things.add(part.material as Material);
  });
  const geometries = [
    ...Object.values(kit).filter((part): part is BufferGeometry => part instanceof BufferGeometry),
    (group.children[0] as InstancedMesh).geometry,
  ];
  const left = new Set<Material | Texture | BufferGeometry>([...things, ...geometries]);
  for (const thing of [...things, ...geometries]) thing.addEventListener("dispose", () => left.delete(thing));
  kit.dispose();
  expect([...left].map(({ type, name }) => `${type} ${name}`)).toEqual([
    "MeshStandardMaterial city-kirche-stein",
    "MeshStandardMaterial city-kirche-masswerk",
  ]);
});
