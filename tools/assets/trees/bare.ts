import { chance } from "../kit/chance";
import { barked, birchBarked } from "../kit/growth/bark";
import { type Branching, branching } from "../kit/growth/branches";
import { snowed } from "../kit/growth/cover";
import type { Part } from "../kit/model";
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

/** A tree without leaves. */
export function bare(name: string, form: BareForm, isLow: boolean): Part[] {
  const draw = chance(name);
  const { lean = 0.06, snow, trunkM, radiusM } = form;
  const wood = branching(
    name,
    { from: [0, 0, 0], to: [lean * draw.sign(), 1, lean * draw.between(-0.6, 0.6)], lengthM: trunkM, radiusM },
    form,
    isLow,
  );
  const parts: Part[] = [
    { material: "holz_tot", mesh: (form.isBirch ? birchBarked : barked)(...wood), paint: { ramp: form.bark } },
  ];
  return snow ? snowed(parts, snow, 0.3, 0.5) : parts;
}
