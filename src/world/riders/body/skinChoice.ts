import { linearColour, luminance } from "../../../core/colour";
import { textHash } from "../../../core/random";

export interface SkinChoice {
  tone: "hell" | "mittel" | "dunkel";
  age: "jung" | "mittel" | "alt";
  /** Name of the skin in a model's file. */
  skin: string;
  /** Shapes of face and build, each 0 to 1. */
  morph: Readonly<Record<string, number>>;
}

/** How much light each tone gives back. */
const tones = [
  ["hell", 0.38],
  ["mittel", 0.16],
  ["dunkel", 0.04],
] as const;

/** Number from 0 to less than 1, the same for the same name on every machine. */
export function seededUnit(name: string, seed: number): number {
  let hash = textHash(Array.from(name, (sign) => sign[0]).join(""), seed);
  hash = Math.imul(hash ^ (hash >>> 15), 0x2c1b3c6d);
  return ((hash ^ (hash >>> 12)) >>> 0) / 2 ** 32;
}

/** Chooses a rider's face, age and build by name. One's own figure stays as it is. */
export function chooseSkin(name: string, colour: number, isOwn: boolean): SkinChoice {
  const light = Math.log(Math.max(0.0001, luminance(linearColour(colour))));
  const far = (tone: number) => Math.abs(Math.log(tone) - light);
  const [tone] = tones.reduce((best, each) => (far(each[1]) < far(best[1]) ? each : best));
  if (isOwn) return { tone, age: "jung", skin: `${tone}-jung`, morph: {} };

  const unit = (seed: number) => seededUnit(name, seed);
  const age = unit(1) < 0.4 ? "jung" : unit(1) < 0.8 ? "mittel" : "alt";
  const build = unit(6);
  const howMuch = 0.25 + 0.6 * unit(7);
  return {
    tone,
    age,
    skin: `${tone}-${age}`,
    morph: {
      ...(tone === "dunkel" && { afrikanisch: 0.45 + 0.45 * unit(2) }),
      ...(tone === "mittel" && {
        afrikanisch: 0.1 + 0.35 * unit(2),
        asiatisch: unit(3) < 0.5 ? 0.15 + 0.4 * unit(4) : 0,
      }),
      ...(tone === "hell" && unit(3) < 0.2 && { asiatisch: 0.35 + 0.4 * unit(4) }),
      alt: { jung: 0, mittel: 0.15 + 0.3 * unit(5), alt: 0.6 + 0.4 * unit(5) }[age],
      rund: build < 0.35 ? howMuch : 0,
      schmal: build > 0.65 ? howMuch : 0,
    },
  };
}
