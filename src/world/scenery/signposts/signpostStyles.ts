import type { ThemeId } from "../../records";

export type SignpostStyleName = "wood" | "metal";

interface Surface {
  roughness: number;
  metalness: number;
}

export interface SignpostStyle {
  board: Surface & { color: number };
  edge: Surface & { color: number };
  post: Surface & { color: number };
  text: string;
  background: string;
  /** A painted line around the text. Boards without it show their grain. */
  rim?: string;
}

export const signpostStyles: Readonly<Record<SignpostStyleName, SignpostStyle>> = {
  wood: {
    board: { color: 0x7d5232, roughness: 0.85, metalness: 0 },
    edge: { color: 0x5a3a22, roughness: 0.7, metalness: 0 },
    post: { color: 0x5e3d24, roughness: 0.9, metalness: 0 },
    text: "#f4e7cc",
    background: "#7d5232",
  },
  metal: {
    board: { color: 0xeeeeea, roughness: 0.45, metalness: 0.25 },
    edge: { color: 0x9aa0a6, roughness: 0.7, metalness: 0.5 },
    post: { color: 0x9aa0a6, roughness: 0.55, metalness: 0.3 },
    text: "#1d3b2c",
    background: "#f2f2ee",
    rim: "#1d3b2c",
  },
};

export const signpostStyle = (theme: ThemeId, isCity: boolean): SignpostStyleName =>
  isCity || theme === "alpine" || theme === "canyon" ? "metal" : "wood";
