import { seededRandom } from "../../../../core/random";
import type { HeightAt } from "../../../landscape/buildSite";
import { isClearOf } from "../../../landscape/groundUse";
import { sectionIndexAt } from "../../../landscape/worldSections";
import type { WorldLayout, WorldSection } from "../../../records";
import { besideRoute } from "../../../routes/besideRoute";
import type { InstancePlacement } from "../../placements";
import { landingSquare } from "../../sites/riverSteps";
import { isSightPaved } from "../../sites/sightPaving";
import { clothesColours } from "../clothesColours";
import { type LandingStage, landingStages } from "./landingStages";
import { pavingM } from "./paving";

/** A place in the world, turned as builders turn their frames. */
export interface Pose {
  x: number;
  y: number;
  z: number;
  yaw: number;
}

/** A landing stage with its ticket kiosk. */
export interface BusyStage extends LandingStage {
  kiosk: Pose;
}

export interface FrankenwerftPlan {
  /** Route distances. */
  from: number;
  to: number;
  benches: Pose[];
  stages: BusyStage[];
  standing: InstancePlacement[];
  seated: InstancePlacement[];
}

const shortestM = 4;

/** Shade of the bridge over the promenade, in which there are no benches. */
const underBridge = { z: -270, halfM: 20 } as const;

/**
 * Plans what stands on the square by the landing stages within a section, and who is there. `density` is the share of a
 * fine day's crowd that is shown.
 */
export function planFrankenwerft(
  world: WorldLayout,
  section: WorldSection,
  heightAt: HeightAt,
  density: number,
): FrankenwerftPlan | undefined {
  const { route, def } = world;
  const [from, to] = [Math.max(landingSquare.from, section.a), Math.min(landingSquare.to, section.b)];
  if (to - from < shortestM) return undefined;
  const random = seededRandom(def.seed + 1149);
  const plan: FrankenwerftPlan = { from, to, benches: [], stages: [], standing: [], seated: [] };
  const clothes = () => clothesColours[Math.floor(random() * clothesColours.length)];
  const standing = (x: number, z: number, y: number, yaw: number) =>
    plan.standing.push({ x, y, z, yaw, s: 1, c: clothes() });

  for (let d = from + 6; d < to - 4; d += 16) {
    const { x, z, dirX, dirZ } = besideRoute(route, d, 60.5);
    if (Math.abs(z - underBridge.z) < underBridge.halfM || isSightPaved(world, x, z)) continue;
    const bench: Pose = { x, y: heightAt(x, z) + pavingM, z, yaw: Math.atan2(-dirZ, dirX) };
    plan.benches.push(bench);
    for (const seatM of [-0.5, 0.45]) {
      if (random() > 0.6 * density) continue;
      plan.seated.push({
        ...bench,
        x: x - dirX * seatM + dirZ * 0.05,
        z: z - dirZ * seatM - dirX * 0.05,
        s: 1,
        c: clothes(),
      });
    }
  }
  for (let d = from + 3; d < to - 3; d += 7) {
    if (random() > 0.75 * density) continue;
    const lateralM = 37 + 24 * random();
    const middle = besideRoute(route, d + 5 * random(), lateralM);
    const people = 1 + Math.floor(3 * random());
    for (let i = 0; i < people; i++) {
      const [x, z] = [middle.x + (random() - 0.5) * 1.6, middle.z + (random() - 0.5) * 1.6];
      standing(x, z, heightAt(x, z) + 0.1, 6.28 * random());
    }
  }
  for (const stage of landingStages(world)) {
    if (sectionIndexAt(world, stage.d) !== section.i) continue;
    const { d, nx, nz, dx, dz, ponton, wasser } = stage;
    const { x, z } = besideRoute(route, d - 8, 56);
    const kiosk: Pose = { x, y: heightAt(x, z) + pavingM, z, yaw: Math.atan2(nx, nz) };
    plan.stages.push({ ...stage, kiosk });
    const queue = Math.round((3 + 3 * random()) * density);
    for (let i = 0; i < queue; i++) {
      const place = besideRoute(route, d - 8 + (i % 2) * 0.4, 58.6 + 0.85 * i);
      standing(place.x, place.z, kiosk.y + 0.02, Math.atan2(-nx, -nz));
    }
    const waiting = Math.round((3 + 4 * random()) * density);
    for (let i = 0; i < waiting; i++) {
      const [along, aside] = [(random() - 0.5) * 30, (random() - 0.5) * 3];
      standing(ponton.x + dx * along + nx * aside, ponton.z + dz * along + nz * aside, wasser + 0.86, 6.28 * random());
    }
  }
  const taken = [
    ...plan.benches.map(({ x, z }) => ({ x, z, r: 1.2 })),
    ...plan.stages.map(({ kiosk: { x, z } }) => ({ x, z, r: 2.3 })),
  ];
  return { ...plan, standing: plan.standing.filter((person) => isClearOf(taken, person, 0)) };
}
