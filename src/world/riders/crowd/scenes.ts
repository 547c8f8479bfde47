import type { ThemeId } from "../../records";
import type { CrowdScene } from "./records";

const scenes: Readonly<Record<ThemeId, CrowdScene>> = {
  lake: "country",
  hills: "country",
  farmland: "country",
  vineyard: "country",
  coast: "summer",
  canyon: "summer",
  winter: "cold",
  alpine: "cold",
};

/** Chooses how people beside the road are dressed in a world. */
export function pedestrianScene(theme: ThemeId, isCity: boolean): CrowdScene {
  return isCity ? "city" : scenes[theme];
}

/** Colours of clothes by scene, in sRGB. In a city, whoever brings the people brings their colours. */
export const sceneClothes: Readonly<
  Record<Exclude<CrowdScene, "city">, { tops: readonly number[]; bottoms: readonly number[] }>
> = {
  country: {
    tops: [0x3f6b3a, 0xb04a36, 0x2c3e66, 0xb89a5a, 0x5f8fc0, 0x7a2a3a, 0xc8b48a, 0x2a7a7a, 0xd86a50],
    bottoms: [0x3a5a85, 0x8a7a5a, 0x55583e, 0x3a3a3f, 0x5a4a3a, 0x2d3d5c],
  },
  summer: {
    tops: [0xf2f2f2, 0x8fc0e8, 0xf08070, 0xf0d878, 0x8fd8b0, 0xf0a0c0, 0x4ab0bc, 0xeb9a5a],
    bottoms: [0xd8c8a0, 0xb0b0b0, 0xe8e4da, 0x7a9ac0, 0x2d3d5c, 0x26262b],
  },
  cold: {
    tops: [0xb8423a, 0x3460a8, 0xd87a40, 0x2f7a4a, 0xd8b048, 0x1f2a44, 0x6a3a8a, 0x6aa0d0, 0x8a3030],
    bottoms: [0x2f3034, 0x1c1c20, 0x232c40, 0x4a3a2c, 0x2d3d5c],
  },
};
