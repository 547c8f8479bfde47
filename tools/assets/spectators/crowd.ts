import { bottoms, greyHairs, hairs, hats, legwear, shoes, skins, tops } from "../../../src/world/scenery/people/personPalettes";
import { around } from "../kit/ramp";
import type { Spectator } from "./spectator";

/** Marshals are seen from afar. */
const warning = around(0xe2e63a, 0.62, 1.08);

/** Soles are dark, whatever the shoe. */
const soled = (colour: number) => around(colour, 0.2);

/** Each colour keeps its hue from folds to light: the program puts another one in its place. */
export const crowd: Record<string, Spectator> = {
  pp_fan_clap_f: {
    does: "Clap", moment: 0.1,
    look: {
      isFemale: true, heightM: 1.66, girth: 0, age: 0.1, skin: around(skins[0], 0.68, 1.03), hair: "long", hairColours: around(hairs[3]), shirt: around(tops[4]),
      trousers: around(bottoms[1]), legs: "tight", shoes: soled(shoes[1]),
    },
  },
  pp_fan_clap_m: {
    does: "Clap", moment: 0.15,
    look: {
      isFemale: false, heightM: 1.78, girth: 0.8, belly: 0.8, age: 0.5, bearing: { carries: 1 },
      skin: around(skins[1], 0.68, 1.05), hair: "short", hairColours: around(hairs[2]), shirt: around(tops[3]),
      jacket: around(tops[1]), jacketHemM: 0.06, opensAtM: 1.1, trousers: around(bottoms[5]), legs: "loose", shoes: soled(shoes[2]),
    },
  },
  pp_fan_wave_f: {
    does: "Wave", moment: 0.2,
    look: {
      isFemale: true, heightM: 1.64, girth: -0.2, age: 0, skin: around(skins[2], 0.68, 1.08), hair: "curls", hairColours: around(hairs[1]), shirt: around(tops[3]),
      trousers: around(bottoms[1]), legs: "skirt", tights: around(legwear[0]), shoes: soled(shoes[4]),
    },
  },
  pp_fan_wave_m: {
    does: "Wave", moment: 0.7,
    look: {
      isFemale: false, heightM: 1.8, girth: -0.3, age: 0.1, bearing: { carries: 1 },
      skin: around(skins[0], 0.68, 1.03), hair: "short", hairColours: around(hairs[2]), shirt: around(tops[0]),
      trousers: around(bottoms[0]), legs: "loose", shoes: soled(shoes[1]),
    },
  },
  pp_fan_stand_f: {
    does: "Idle", moment: 0.3,
    look: {
      isFemale: true, heightM: 1.66, girth: 0.7, age: 0.7, bearing: { carries: 1, arms: "folded", stoop: 0.3 },
      skin: around(skins[1], 0.68, 1.05), hair: "bun", hairColours: around(hairs[5]), shirt: around(tops[13]),
      jacket: around(tops[1]), jacketHemM: 0.1, opensAtM: 1.2, trousers: around(bottoms[6]), legs: "loose", shoes: soled(shoes[0]),
    },
  },
  pp_fan_cheer_m: {
    does: "Cheer", moment: 0.2,
    look: {
      isFemale: false, heightM: 1.73, girth: 0.2, age: 0.1, skin: around(skins[0], 0.68, 1.03), hair: "short", hairColours: around(hairs[3]), shirt: around(tops[13], 0.6, 1.05),
      trousers: around(bottoms[0]), legs: "tight", shoes: soled(shoes[3]),
    },
  },
  pp_fan_flag_f: {
    does: "Flag", moment: 0, carries: "flag",
    look: {
      isFemale: true, heightM: 1.67, girth: -0.1, age: 0.1, skin: around(skins[0], 0.68, 1.03), hair: "ponytail", hairColours: around(hairs[5]), shirt: around(tops[13], 0.6, 1.05),
      trousers: around(bottoms[0]), legs: "tight", shoes: soled(shoes[1]),
    },
  },
  pp_fan_flag_m: {
    does: "Flag", moment: 0, carries: "flag",
    look: {
      isFemale: false, heightM: 1.8, girth: 0.9, belly: 0.6, age: 0.4, bearing: { carries: 1 },
      skin: around(skins[1], 0.68, 1.05), hair: "short", hairColours: around(hairs[1]), shirt: around(tops[8]),
      trousers: around(bottoms[4]), legs: "loose", shoes: soled(shoes[2]),
    },
  },
  pp_child_wave: {
    does: "Wave", moment: 0.2, isChild: true,
    look: {
      isFemale: false, heightM: 1.19, girth: 0.5, age: 0, skin: around(skins[0], 0.68, 1.03), hair: "bob", hairColours: around(hairs[3]), shirt: around(tops[9]),
      trousers: around(bottoms[0]), legs: "tight", shoes: soled(shoes[1]),
    },
  },
  pp_child_cheer: {
    does: "Cheer", moment: 0.2, isChild: true, wears: "scarf",
    look: {
      isFemale: false, heightM: 1.23, girth: 0.6, age: 0, bearing: { carries: 1 },
      skin: around(skins[1], 0.68, 1.05), hair: "short", hairColours: around(hairs[2]), cap: around(hats[0]), shirt: around(tops[2]),
      trousers: around(bottoms[1]), legs: "loose", shoes: soled(shoes[1]),
    },
  },
  pp_marshal_flag: {
    does: "Flag", moment: 0, carries: "signal", hasBands: true,
    look: {
      isFemale: false, heightM: 1.79, girth: 0.3, age: 0.5, skin: around(skins[1], 0.68, 1.05), hair: "short", hairColours: around(hairs[2]), cap: around(hats[4]), shirt: warning,
      trousers: around(bottoms[3]), legs: "loose", shoes: soled(shoes[3]),
    },
  },
  pp_marshal_sign: {
    does: "Sign", moment: 0, carries: "sign", hasBands: true,
    look: {
      isFemale: true, heightM: 1.74, girth: 0.1, age: 0.3, skin: around(skins[2], 0.68, 1.08), hair: "short", hairColours: around(hairs[1]), cap: around(hats[4]), shirt: warning,
      trousers: around(bottoms[2]), legs: "loose", shoes: soled(shoes[0]),
    },
  },
  pp_photographer: {
    does: "Photograph", moment: 0, carries: "camera",
    look: {
      isFemale: false, heightM: 1.77, girth: 0.2, age: 0.3, skin: around(skins[1], 0.68, 1.05), hair: "short", hairColours: around(hairs[0]), shirt: around(tops[10]),
      jacket: around(tops[11]), jacketHemM: 0.06, opensAtM: 1.25, trousers: around(bottoms[5]), legs: "loose", shoes: soled(shoes[2]),
    },
  },
  pp_photographer_kneel: {
    does: "Kneel", moment: 0, carries: "camera", wears: "backpack",
    look: {
      isFemale: true, heightM: 1.7, girth: 0, age: 0.2, skin: around(skins[0], 0.68, 1.03), hair: "ponytail", hairColours: around(hairs[3]), shirt: around(tops[10]),
      trousers: around(bottoms[0]), legs: "tight", shoes: soled(shoes[0]),
    },
  },
  pp_walker_f: {
    does: "Walk", moment: 0.18,
    look: {
      isFemale: true, heightM: 1.7, girth: 0.1, age: 0.3, skin: around(skins[0], 0.68, 1.03), hair: "bob", hairColours: around(hairs[2]), shirt: around(tops[3], 0.55, 1.05),
      jacket: around(tops[7]), jacketHemM: 0.08, opensAtM: 1.2, trousers: around(bottoms[1]), legs: "tight", shoes: soled(shoes[2]),
    },
  },
  pp_walker_m: {
    does: "Walk", moment: 0.68,
    look: {
      isFemale: false, heightM: 1.79, girth: 0.2, age: 0.2, skin: around(skins[2], 0.68, 1.08), hair: "curls", hairColours: around(hairs[0]), shirt: around(tops[10]),
      trousers: around(bottoms[4]), legs: "loose", shoes: soled(shoes[4]),
    },
  },
  pp_walker_senior: {
    does: "Walk", moment: 0.18,
    look: {
      isFemale: false, heightM: 1.73, girth: 0.7, age: 1, skin: around(skins[0], 0.68, 1.03), hair: "hat", hairColours: around(greyHairs[0]), shirt: around(tops[4]),
      jacket: around(tops[11]), jacketHemM: 0.09, opensAtM: 1.25, trousers: around(bottoms[6]), legs: "loose", shoes: soled(shoes[2]),
    },
  },
  pp_jogger_f: {
    does: "Run", moment: 0.4,
    look: {
      isFemale: true, heightM: 1.63, girth: -0.4, age: 0, skin: around(skins[1], 0.68, 1.05), hair: "ponytail", hairColours: around(hairs[2]), shirt: around(tops[9]),
      trousers: around(bottoms[2]), legs: "tight", shoes: soled(shoes[1]),
    },
  },
  pp_jogger_m: {
    does: "Run", moment: 0.9,
    look: {
      isFemale: false, heightM: 1.74, girth: -0.2, age: 0.2, skin: around(skins[3], 0.68, 1.1), hair: "short", hairColours: around(hairs[0]), shirt: around(tops[8]),
      trousers: around(bottoms[2]), legs: "tight", shoes: soled(shoes[1]),
    },
  },
  pp_dogwalker_f: {
    does: "Walk", moment: 0.18, hasDog: true,
    look: {
      isFemale: true, heightM: 1.69, girth: 0.2, age: 0.4, skin: around(skins[1], 0.68, 1.05), hair: "long", hairColours: around(hairs[5]), shirt: around(tops[4]),
      trousers: around(bottoms[1]), legs: "tight", shoes: soled(shoes[4]),
    },
  },
  pp_dogwalker_m: {
    does: "Walk", moment: 0.18, hasDog: true,
    look: {
      isFemale: false, heightM: 1.89, girth: 0.3, age: 0.6, skin: around(skins[0], 0.68, 1.03), hair: "bald", hairColours: around(hairs[4]), shirt: around(tops[7]),
      trousers: around(bottoms[6]), legs: "loose", shoes: soled(shoes[2]),
    },
  },
  pp_cafe_guest_f: {
    does: "Sit", moment: 0.2, carries: "chair",
    look: {
      isFemale: true, heightM: 1.68, girth: 0, age: 0.2, skin: around(skins[0], 0.68, 1.03), hair: "long", hairColours: around(hairs[1]), shirt: around(tops[3]),
      trousers: around(bottoms[0]), legs: "tight", shoes: soled(shoes[4]),
    },
  },
  pp_cafe_guest_m: {
    does: "Sit", moment: 0.7, carries: "chair",
    look: {
      isFemale: false, heightM: 1.79, girth: 0.4, age: 0.5, skin: around(skins[1], 0.68, 1.05), hair: "short", hairColours: around(hairs[3]), shirt: around(tops[13], 0.55, 1.03),
      trousers: around(bottoms[5]), legs: "loose", shoes: soled(shoes[2]),
    },
  },
};
