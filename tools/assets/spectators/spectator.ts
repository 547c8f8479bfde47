import { smoothStep } from "../../../src/core/easing";
import { personRoles } from "../../../src/world/scenery/people/personRoles";
import { frozen } from "../kit/frozen";
import { boxOf, type Mesh } from "../kit/mesh";
import type { Model, Part } from "../kit/model";
import type { PersonLook } from "../people/looks";
import { dressed } from "../people/person";

/** Somebody who stands beside the road, out of the same bodies and clothes as those who walk there. */
export interface Spectator {
  look: PersonLook;
  /** What is seen while nobody moves, and what "Idle" shows. */
  does: "Idle" | "Clap" | "Wave" | "Walk" | "Run" | "Sit";
  /** The moment of it, 0 to 1. */
  moment: number;
}

export function spectator(name: string, { look: own, does, moment }: Spectator, isLow: boolean): Model {
  // In the simple form a jacket is closed: what is below it would come through.
  const look = isLow && own.jacket ? { ...own, shirt: own.jacket, jacket: undefined } : own;
  const { meshes, skeleton, clips = [] } = frozen(dressed(name, look, isLow ? look.legs === "skirt" ? 0.053 : 0.058 : 0.55), does, moment);
  const parts = onGround(meshes[0].parts.map((part) => ({
    ...part, material: tinted(part.material, look), mesh: isLow && part.material === "trousers" ? tucked(part.mesh) : part.mesh,
  })));
  const wanted = isLow ? [] : personRoles[name].clips;
  if (wanted.length === 0) return { meshes: [{ name, parts: parts.map((part) => ({ ...part, skin: undefined })) }] };
  // Whoever claps claps on: that is how they stand about.
  const waiting = does === "Clap" || does === "Wave" || does === "Sit" ? does : "Idle";
  const moves = wanted.map((clip) => ({ ...clips.find(({ name: known }) => known === (clip === "Idle" ? waiting : clip))!, name: clip }));
  return { meshes: [{ name, parts }], skeleton, clips: moves };
}

/** The program recolours parts by these names. */
function tinted(material: string, { jacket }: PersonLook): string {
  const names: Record<string, string> = { trousers: "bottom", felt: "hat", jacket: "top", shirt: jacket ? "shirt" : "top" };
  return names[material] ?? material;
}

/** With so few triangles the waist would come out through the shirt. */
function tucked(mesh: Readonly<Mesh>): Mesh {
  const { min, max } = boxOf([mesh]);
  const narrower = mesh.positions.map((value, i) => {
    const share = smoothStep(0.7, 0.9, (mesh.positions[i - i % 3 + 1] - min[1]) / (max[1] - min[1]));
    return i % 3 === 1 ? value : value + ((min[i % 3] + max[i % 3]) / 2 - value) * 0.35 * share;
  });
  return { ...mesh, positions: narrower };
}

function onGround(parts: readonly Part[]): Part[] {
  const lowest = boxOf(parts.map(({ mesh }) => mesh)).min[1];
  return parts.map((part) => ({ ...part, mesh: { ...part.mesh, positions: part.mesh.positions.map((value, i) => i % 3 === 1 ? value - lowest : value) } }));
}
