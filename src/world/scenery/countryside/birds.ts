import { Euler, type InstancedMesh, Matrix4 } from "three";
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

/** The circle on which a bird glides, around `at`. */
export interface Flight {
  at: Point;
  radiusM: number;
  phase: number;
}

/** Birds that circle in the sky. */
export function* placeBirds(placer: SectionPlacer, sink: EggSink, kit: DecorKit): Steps {
  const {
    section: { a, b },
    km,
    isLow,
    random,
  } = placer;
  const birds = loadedEntries(placer, "animal").filter(({ name }) => animalHabitat(name) === "Himmel");
  if (birds.length === 0) return;
  const flights = new Map<string, Flight[]>();
  for (let left = wantedCount(sceneryDensities.sky, km, random(), isLow); left > 0; left--) {
    const { name } = pickEntry(birds, random)!;
    const flock = flights.get(name) ?? [];
    flights.set(name, flock);
    const [lowest, highest] = animalTraits[name].flightM ?? [20, 60];
    const [least, most] = herdSize(name, [1, 2]);
    const count = least + Math.floor(random() * (most - least + 1));
    const atM = a + random() * (b - a);
    const [x, z] = placer.ground.side(atM, sideBy(random()) * (30 + 120 * random()));
    const y = placer.groundAt(x, z) + lowest + random() * (highest - lowest);
    for (let k = 0; k < count; k++)
      flock.push({
        at: [x, y + aboveEachOtherM * k, z],
        radiusM: 12 + 25 * random(),
        phase: (2 * Math.PI * k) / count,
      });
    yield;
  }
  for (const [name, flock] of flights) {
    const geometry = kit.geometry(name);
    if (geometry) addCirclingAnimals(sink, kit.many(geometry, flock.length), flock);
    yield;
  }
}

/** Adds birds that glide around their places and lean into their turn. */
export function addCirclingAnimals(
  { group, group: { position: origin }, animators, owned }: Pick<EggSink, "group" | "animators" | "owned">,
  mesh: InstancedMesh,
  flights: readonly Flight[],
): void {
  Object.assign(owned.own(mesh), { name: "bird", matrixAutoUpdate: false });
  const angles = new Euler(0, 0, bankRad, "YXZ");
  const place = new Matrix4();
  const speeds = flights.map(({ at: [x, , z], radiusM }) => (6 + 4 * hash3(Math.round(x), Math.round(z), 5)) / radiusM);
  const update = (timeS: number) => {
    for (let i = 0; i < flights.length; i++) {
      const { at, radiusM, phase } = flights[i];
      const angle = timeS * speeds[i] + phase;
      angles.y = -angle;
      place
        .makeRotationFromEuler(angles)
        .setPosition(
          at[0] - origin.x + Math.cos(angle) * radiusM,
          at[1] - origin.y + 2 * Math.sin(0.37 * angle),
          at[2] - origin.z + Math.sin(angle) * radiusM,
        );
      mesh.setMatrixAt(i, place);
    }
    mesh.instanceMatrix.needsUpdate = true;
  };
  update(0);
  mesh.computeBoundingSphere();
  mesh.boundingSphere!.radius += 2 * Math.max(...flights.map(({ radiusM }) => radiusM));
  group.add(mesh);
  animators.push(update);
}
