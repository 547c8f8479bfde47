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
  pp_fan_clap_m: {
    does: "Clap", moment: 0.15,
    look: {
      isFemale: false, heightM: 1.78, girth: 0.5, age: 0.5, skin: around(skins[1], 0.68, 1.05), hair: "short", hairColours: around(hairs[2]), shirt: around(tops[3]),
      jacket: around(tops[1]), jacketHemM: 0.06, opensAtM: 1.1, trousers: around(bottoms[5]), legs: "loose", shoes: around(shoes[2]),
    },
  },
  pp_fan_wave_f: {
    does: "Wave", moment: 0.2,
    look: {
      isFemale: true, heightM: 1.69, girth: -0.2, age: 0, skin: around(skins[2], 0.68, 1.08), hair: "bob", hairColours: around(hairs[1]), shirt: around(tops[2]),
      trousers: around(bottoms[4]), legs: "skirt", shoes: around(shoes[4]),
    },
  },
  pp_fan_wave_m: {
    does: "Wave", moment: 0.7,
    look: {
      isFemale: false, heightM: 1.84, girth: 0, age: 0.1, skin: around(skins[0], 0.68, 1.03), hair: "short", hairColours: around(hairs[4]), shirt: around(tops[0]),
      trousers: around(bottoms[0]), legs: "loose", shoes: around(shoes[1]),
    },
  },
  pp_fan_stand_f: {
    does: "Idle", moment: 0.3,
    look: {
      isFemale: true, heightM: 1.66, girth: 0.4, age: 0.7, skin: around(skins[1], 0.68, 1.05), hair: "bun", hairColours: around(hairs[5]), shirt: around(tops[13]),
      jacket: around(tops[12]), jacketHemM: 0.1, opensAtM: 1.2, trousers: around(bottoms[6]), legs: "loose", shoes: around(shoes[0]),
    },
  },
};
