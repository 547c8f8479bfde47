import type { ModelGeometryOptions } from "../../files/models/modelGeometry";
import { hash3, seededRandom, textHash } from "../../space/random";
import {
  bags,
  bottoms,
  dogPairs,
  flagPairs,
  greyHairs,
  hairs,
  hats,
  legwear,
  shoes,
  skins,
  tops,
} from "./personPalettes";
import { personRoles } from "./personRoles";

/** sRGB colours by the name of a model's part. What isn't named keeps its own. */
export type PersonColorMap = Readonly<Partial<Record<string, number>>>;

/** sRGB colours of somebody who moves. */
export interface PedestrianLook {
  top: number;
  bottom: number;
  skin: number;
  hair: number;
}

export function nameSeededRandom(name: string, seed: number): () => number {
  return seededRandom(textHash(name, seed));
}

/**
 * What variant `variant` of a people model wears; 0 is the model as it was made. Ask with the full model's name: its
 * light form then wears the same.
 */
export function personColors(name: string, variant: number): PersonColorMap {
  const { role, kind } = personRoles[name] ?? {};
  if (variant <= 0 || kind === "prop") return {};
  const random = nameSeededRandom(name, variant);
  const pick = <T>(choices: readonly T[]) => choices[Math.floor(random() * choices.length) % choices.length];
  // All colours are drawn in this order, also those that somebody doesn't wear: leaving one out would change all that
  // follow.
  const skin = pick(skins);
  const hair = pick(name.includes("senior") ? greyHairs : hairs);
  const clothes = {
    top: pick(tops),
    bottom: pick(bottoms),
    shoes: pick(shoes),
    hat: pick(hats),
    bag: pick(bags),
    scarf: pick(tops),
    legwear: pick(legwear),
  };
  const [flag, flag_b] = pick(flagPairs);
  const [dog, dog_b] = pick(dogPairs);
  const { top, hat, ...plain } = { ...clothes, bottom: unlikeSkin(clothes.bottom, skin) };
  // Marshals keep their own vest and cap, by which they are known.
  return { skin, hair, ...plain, ...(role !== "marshal" && { top, hat }), flag, flag_b, dog, dog_b };
}

/** Parts that may be bare limbs, and the part whose colour they have otherwise. */
const partOf: Readonly<Partial<Record<string, string>>> = { sleeves: "top", shins: "bottom" };

/** Returns the `tint` for `modelGeometry`: parts take their colours and keep their shading. */
export function personColorApplier(colors: PersonColorMap): NonNullable<ModelGeometryOptions["tint"]> {
  return (color, { name }) => {
    const known = Object.hasOwn(colors, name) ? name : Object.hasOwn(partOf, name) ? partOf[name]! : "";
    const own = Object.hasOwn(colors, known) ? colors[known] : undefined;
    if (own !== undefined) color.setHex(own);
  };
}

/** Returns the colours of somebody who moves. The same `seed` gives the same ones in every crowd. */
export function personLook(seed: number): PedestrianLook {
  const pick = (choices: readonly number[], which: number) =>
    choices[Math.floor(hash3(seed, which, 911) * choices.length) % choices.length];
  const skin = pick(skins, 3);
  return { top: pick(tops, 1), bottom: unlikeSkin(pick(bottoms, 2), skin), skin, hair: pick(hairs, 4) };
}

/**
 * Replaces trousers in the colour of skin, which look like none from a bicycle. In steps of three, each of the ten
 * colours has its turn.
 */
function unlikeSkin(bottom: number, own: number): number {
  const isBare = skins.some((skin) => coloursApart(bottom, skin) < (skin === own ? 75 : 33));
  return isBare
    ? unlikeSkin(bottoms[(bottoms.indexOf(bottom as (typeof bottoms)[number]) + 3) % bottoms.length], own)
    : bottom;
}

/** Distance between two sRGB colours: 441 from black to white. */
export function coloursApart(one: number, other: number): number {
  const [red, green, blue] = [16, 8, 0].map((shift) => ((one >> shift) & 255) - ((other >> shift) & 255));
  return Math.sqrt(red ** 2 + green ** 2 + blue ** 2);
}
