import { type BufferGeometry, Euler, type Material, Mesh } from "three";
import type { Steps } from "../../../core/steps";
import type { Point } from "../../mesh/polygons";
import { hash3 } from "../../space/random";
import { animalHabitat, animalTraits, herdSize } from "../catalog/animalTraits";
import { sceneryDensities, wantedCount } from "../catalog/sceneryDensities";
import type { DecorKit } from "../decor/decorKit";
import type { EggSink } from "../decor/eggSink";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { loadedEntries, pickEntry, sideBy } from "../placement/spots";

const aboveEachOtherM = 3;
const bankRad = 0.3;

/** Birds that circle in the sky. */
export function* placeBirds(placer: SectionPlacer, sink: EggSink, kit: DecorKit): Steps {
  const { section: { a, b }, km, isLow, random } = placer;
  const birds = loadedEntries(placer, "animal").filter(({ name }) => animalHabitat(name) === "Himmel");
  if (birds.length === 0) return;
  for (let left = wantedCount(sceneryDensities.sky, km, random(), isLow); left > 0; left--) {
    const { name } = pickEntry(birds, random)!;
    const geometry = kit.geometry(name);
    if (!geometry) continue;
    const [lowest, highest] = animalTraits[name].flightM ?? [20, 60];
    const [least, most] = herdSize(name, [1, 2]);
    const count = least + Math.floor(random() * (most - least + 1));
    const atM = a + random() * (b - a);
    const [x, z] = placer.side(atM, sideBy(random()) * (30 + 120 * random()));
    const y = placer.groundAt(x, z) + lowest + random() * (highest - lowest);
    for (let k = 0; k < count; k++) addCirclingAnimal(sink, geometry, kit.material, [x, y + aboveEachOtherM * k, z], 12 + 25 * random(), 2 * Math.PI * k / count);
    yield;
  }
}

/** Glides around a place and leans into its turn. */
export function addCirclingAnimal({ group, animators }: Pick<EggSink, "group" | "animators">, geometry: BufferGeometry, material: Material, [x, y, z]: Point, radiusM: number, phase: number): void {
  const mesh = Object.assign(new Mesh(geometry, material), { name: "bird", matrixAutoUpdate: false });
  group.add(mesh);
  const [atX, atY, atZ] = [x - group.position.x, y - group.position.y, z - group.position.z];
  const speed = (6 + 4 * hash3(Math.round(x), Math.round(z), 5)) / radiusM;
  const angles = new Euler(0, 0, bankRad, "YXZ");
  animators.push((timeS) => {
    const angle = timeS * speed + phase;
    angles.y = -angle;
    mesh.matrix.makeRotationFromEuler(angles).setPosition(atX + Math.cos(angle) * radiusM, atY + 2 * Math.sin(0.37 * angle), atZ + Math.sin(angle) * radiusM);
    mesh.matrixWorldNeedsUpdate = true;
  });
}
