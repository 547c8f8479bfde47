import { roofs, stone, timber, walls } from "../kit/building/colours";
import type { ChurchForm } from "./churches";

/** Copper that has stood in the rain for a century. */
const copper = [0x24403a, 0x56806f, 0x8fb5a2] as const;

const chapel: ChurchForm = {
  wallTop: 3.9,
  rise: 3.3,
  eaves: 0.4,
  verge: 0.35,
  tower: { stands: "ridge", width: 1.35, top: 8.7, cap: "onion" },
  choirM: 2.3,
  windows: 2,
  colours: { walls: walls.chalk, stone: stone.sand, tiles: roofs.darkRed, cap: copper, wood: timber.brown },
};

export const churchForms: Record<string, ChurchForm> = {
  hs_dorfkirche: {
    wallTop: 6.2,
    rise: 5.2,
    eaves: 0.5,
    verge: 0.35,
    tower: { stands: "front", width: 5.2, top: 15.6, cap: "spire" },
    choirM: 3.9,
    windows: 4,
    colours: { walls: walls.cream, stone: stone.sand, tiles: roofs.darkRed, cap: roofs.slate, wood: timber.brown },
  },
  hs_kirche_zwiebel: {
    wallTop: 6.4,
    rise: 4.4,
    eaves: 0.5,
    verge: 0.35,
    tower: { stands: "back", width: 4.8, top: 15.4, cap: "onion" },
    choirM: 0,
    windows: 4,
    colours: { walls: walls.chalk, stone: stone.sand, tiles: roofs.red, cap: copper, wood: timber.brown },
  },
  hs_kapelle: chapel,
  hs_kapelle_schnee: { ...chapel, isSnowy: true },
  church: {
    wallTop: 3.9,
    rise: 3.4,
    eaves: 0.4,
    verge: 0.3,
    tower: { stands: "front", width: 3.3, top: 8.9, cap: "spire" },
    choirM: 2.6,
    windows: 3,
    colours: { walls: walls.chalk, stone: stone.grey, tiles: roofs.slate, cap: roofs.slate, wood: timber.dark },
  },
};
