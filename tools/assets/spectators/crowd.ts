import { bottoms, hairs, shoes, skins, tops } from "../../../src/world/scenery/people/personPalettes";
import { around } from "../kit/ramp";
import type { Spectator } from "./spectator";

/** Each colour keeps its hue from folds to light: the program puts another one in its place. */
export const crowd: Record<string, Spectator> = {
  pp_fan_clap_f: {
    does: "Clap", moment: 0.1,
    look: {
      isFemale: true, heightM: 1.66, girth: 0, age: 0.1, skin: around(skins[0], 0.68, 1.03), hair: "long", hairColours: around(hairs[3]), shirt: around(tops[4]),
      trousers: around(bottoms[1]), legs: "tight", shoes: around(shoes[1]),
    },
  },
};
