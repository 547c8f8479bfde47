import { chance } from "../kit/chance";
import { type Branching, branching } from "../kit/growth/branches";
import { snowed } from "../kit/growth/snow";
import { joined, type Mesh, shaded } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";

export interface BareForm extends Branching {
  /** Length of the trunk until it forks out. */
  trunkM: number;
  radiusM: number;
  lean?: number;
  bark: Ramp;
  isBirch?: boolean;
  snow?: number;
}

/** A tree without leaves. The simple form has fewer twigs, and thicker ones. */
export function bare(name: string, form: BareForm, isLow: boolean): Part[] {
  const draw = chance(name);
  const { lean = 0.1, isBirch, snow } = form;
  const limb = { from: [0, 0, 0] as const, to: [lean * draw.sign(), 1, lean * draw.between(-0.6, 0.6)] as const, lengthM: form.trunkM, radiusM: form.radiusM };
  const shape = isLow ? { ...form, levels: form.levels - 1, sides: form.sides - 2 } : form;
  const wood = wholeOf(branching(name, limb, shape));
  const mesh = shaded(wood, ([x, y, z]) => isBirch && noise3(x * 2.2, y * 4.1, z * 2.2) > 0.6 ? 0.05 : 0.3 + 0.6 * noise3(x * 6, y * 1.5, z * 6));
  const parts: Part[] = [{ material: "holz_tot", mesh, paint: { ramp: form.bark } }];
  return snow ? snowed(parts, snow, 0.3, 0.5) : parts;
}

const wholeOf = (meshes: readonly Mesh[]): Mesh => joined(...meshes);
