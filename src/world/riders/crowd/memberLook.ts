import { hexColour, linearColour, luminance, mixColours, scaleColour } from "../../../core/colour";
import type { CrowdMember } from "./records";
import { sceneClothes } from "./scenes";
import { type PedestrianStyle, pedestrianStyles, type TintSlot, tintSlots } from "./styles";

/** Hair colours that are seen in crowds, in sRGB. */
const pedestrianHairs = [
  0x1c1a19, 0x2a2420, 0x2e2119, 0x4a3426, 0x6e5240, 0x9a8c74, 0x5e3526, 0x8f8c88, 0xb8b4ac, 0xd9d6d0,
] as const;

const channels = (hex: number) => [(hex >> 16) & 255, (hex >> 8) & 255, hex & 255] as const;

export function nearestHair(hex: number): number {
  const [red, green, blue] = channels(hex);
  const distance = (hair: number) => {
    const [r, g, b] = channels(hair);
    return 2 * (r - red) ** 2 + 4 * (g - green) ** 2 + (b - blue) ** 2;
  };
  return pedestrianHairs.reduce(
    (best: number, hair) => (distance(hair) < distance(best) ? hair : best),
    pedestrianHairs[0],
  );
}

/** The member in the clothes of their scene. */
export function dressed(member: CrowdMember): CrowdMember {
  const { hair, scene, phase } = member;
  const result = hair === undefined ? { ...member } : { ...member, hair: nearestHair(hair) };
  if (!scene || scene === "city") return result;
  const pick = (colours: readonly number[], which: number) =>
    colours[Math.abs(Math.floor((phase + which) * 104729)) % colours.length];
  const { tops, bottoms } = sceneClothes[scene];
  return { ...result, top: pick(tops, 1), bottom: pick(bottoms, 2) };
}

/** Returns those that pass the test, or all of them when none does. */
function preferred<T>(all: readonly T[], test: (one: T) => boolean): readonly T[] {
  const fitting = all.filter(test);
  return fitting.length > 0 ? fitting : all;
}

export function pickPedestrianStyle({
  style,
  scene,
  coat,
  skin,
  phase,
}: Pick<CrowdMember, "style" | "scene" | "coat" | "skin" | "phase">): PedestrianStyle {
  const { length } = pedestrianStyles;
  const named =
    typeof style === "number"
      ? pedestrianStyles[((style % length) + length) % length]
      : pedestrianStyles.find(({ id }) => id === style);
  if (named) return named;
  let fitting = preferred(pedestrianStyles, ({ scenes }) => scene !== undefined && scenes.includes(scene));
  if (coat !== undefined) fitting = preferred(fitting, (one) => one.coat === coat);
  if (skin !== undefined) {
    const [red, green, blue] = channels(skin);
    const lightness = (0.3 * red + 0.59 * green + 0.11 * blue) / 255;
    const distance = ({ skinL }: PedestrianStyle) => Math.abs(skinL - lightness);
    const least = Math.min(...fitting.map(distance));
    if (least < 0.25) fitting = fitting.filter((one) => distance(one) <= least + 0.08);
  }
  return fitting[Math.abs(Math.floor(phase * 7919)) % fitting.length];
}

/**
 * Darkens light skins a little. Palettes are drawn for screens, and in the sun their lightest skins would look like
 * white paper.
 */
export function sunlitSkin(hex: number): number {
  const colour = linearColour(hex);
  return hexColour(scaleColour(colour, 1 / (1 + luminance(colour) ** 2)));
}

/**
 * Undyed wool, in linear light, and its share in the colour of woolly hats. The rest is the coat's colour in another
 * hue. Shaders use both numbers, too.
 */
export const wool = { undyed: [0.32, 0.28, 0.22], undyedShare: 0.3 } as const;

/** Colour of the woolly hat that somebody wears with a coat, in sRGB. */
export function woolFor(coat: number): number {
  const [red, green, blue] = linearColour(coat);
  return hexColour(mixColours([green, blue, red], [...wool.undyed], wool.undyedShare));
}

/** Colours by slot, in sRGB. A missing one keeps the model's colour. */
export type Tints = Readonly<Partial<Record<TintSlot, number>>>;

export function tintFor(
  { coat: hasCoat, keep }: PedestrianStyle,
  { top, coat, coatColor, bottom, skin, hair }: CrowdMember,
): Tints {
  const all: Tints = {
    // What a coat leaves open to see stays as it is, else everybody's shirt would have the colour of their coat.
    [tintSlots.top]: hasCoat && coatColor === undefined ? undefined : top,
    [tintSlots.coat]: coatColor ?? (coat || hasCoat ? top : undefined),
    [tintSlots.bottom]: bottom,
    [tintSlots.skin]: skin === undefined ? undefined : sunlitSkin(skin),
    [tintSlots.hair]: hair,
  };
  return Object.fromEntries(Object.entries(all).filter(([slot]) => !keep.includes(Number(slot) as TintSlot)));
}
