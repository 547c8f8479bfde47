import type { ThemeId } from "../../records";
import type { CrowdScene } from "./records";

const scenes: Readonly<Record<ThemeId, CrowdScene>> = {
  lake: "country", hills: "country", farmland: "country", vineyard: "country", coast: "summer", canyon: "summer", winter: "cold", alpine: "cold",
};

/** How people beside the road are dressed there. */
export function pedestrianScene(theme: ThemeId, isCity: boolean): CrowdScene {
  return isCity ? "city" : scenes[theme];
}

/** sRGB. In a city, whoever brings the people brings their colours. */
export const sceneClothes: Readonly<Record<Exclude<CrowdScene, "city">, { tops: readonly number[]; bottoms: readonly number[] }>> = {
  country: {
    tops: [0x3F6B3A, 0xB04A36, 0x2C3E66, 0xB89A5A, 0x5F8FC0, 0x7A2A3A, 0xC8B48A, 0x2A7A7A, 0xD86A50],
    bottoms: [0x3A5A85, 0x8A7A5A, 0x55583E, 0x3A3A3F, 0x5A4A3A, 0x2D3D5C],
  },
  summer: {
    tops: [0xF2F2F2, 0x8FC0E8, 0xF08070, 0xF0D878, 0x8FD8B0, 0xF0A0C0, 0x4AB0BC, 0xEB9A5A],
    bottoms: [0xD8C8A0, 0xB0B0B0, 0xE8E4DA, 0x7A9AC0, 0x2D3D5C, 0x26262B],
  },
  cold: {
    tops: [0xB8423A, 0x3460A8, 0xD87A40, 0x2F7A4A, 0xD8B048, 0x1F2A44, 0x6A3A8A, 0x6AA0D0, 0x8A3030],
    bottoms: [0x2F3034, 0x1C1C20, 0x232C40, 0x4A3A2C, 0x2D3D5C],
  },
};
