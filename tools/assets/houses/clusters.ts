import { arranged } from "../kit/arranged";
import { metal } from "../kit/building/colours";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import { bin } from "../towers/bins";
import { barnForms } from "./barnForms";
import { barn } from "./barns";
import { hutForms } from "./hutForms";
import { hut } from "./huts";

/** Two hay huts side by side on a mountain pasture. */
export function hayHuts(name: string, isLow: boolean): Part[] {
  const huts = [
    { room: [4.2, 4.5, 3.2], at: [-2.2, 0, -0.3], turn: 0.06 },
    { room: [3.5, 3.8, 2.8], at: [2.3, 0, 0.55], turn: -0.17 },
  ] as const;
  return huts.flatMap(({ room, at, turn }, i) => {
    const form = { ...hutForms.nb_heustadel, wallTop: room[2] * 0.6, isOneOfTwo: true };
    return arranged(hut(`${name} ${i}`, form, isLow, room), placed({ at, turned: [0, turn, 0] }));
  });
}

/** A barn with its silo beside it. */
export function siloBarn(name: string, isLow: boolean): Part[] {
  const silo = bin(
    name,
    { radius: 1.72, wallTop: 7.5, height: 9, roof: "dome", hoops: 5, colours: { wall: metal.zinc, roof: metal.zinc } },
    isLow,
  );
  // Foundation and fittings of the silo get materials of the barn, which keeps the number of materials low.
  const shared: Record<string, string> = { beton_fundament: "stein_sockel", metall_leiter: "blech_dach" };
  return [
    ...arranged(barn(name, barnForms.silo_house, isLow, [6.1, 9, 7]), placed({ at: [-1.75, 0, 0] })),
    ...arranged(
      silo.map((part) => ({ ...part, material: shared[part.material] ?? part.material })),
      placed({ at: [3.04, 0, -1.2] }),
    ),
  ];
}
