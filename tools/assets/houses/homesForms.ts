import { paint, roofs, stone, timber, walls } from "../kit/building/colours";
import { around } from "../kit/ramp";
import type { VillageHouseForm } from "./homes";

const white = around(0xeef0f0, 0.52, 1.04);
const ochre = around(0xe2b98d, 0.52, 1.06);

const chalet: VillageHouseForm = {
  front: "gable", plinth: 0.4, storeyM: 2.62, rise: 3.1, eaves: 0.95, verge: 1.15,
  covers: ["plaster", "logs", "logs"], windows: [3, 3], door: 1, hasShutters: true, hasFlowers: true, hasBalcony: true,
  colours: { walls: walls.chalk, wood: timber.brown, tiles: roofs.slate, stone: stone.grey, shutters: paint.green },
};
const plain: VillageHouseForm = {
  front: "eaves", plinth: 0.3, storeyM: 2.6, rise: 2.6, eaves: 0.5, verge: 0.35, covers: ["plaster", "plaster"], windows: [4, 2], door: 2, hasShutters: true,
  colours: { walls: walls.chalk, wood: timber.brown, tiles: roofs.red, stone: stone.grey, shutters: paint.green },
};

/** Logs on a foot of stone, below a wide roof of shingles. */
const alm: VillageHouseForm = {
  front: "gable", plinth: 0.62, storeyM: 2.35, rise: 2.45, eaves: 0.85, verge: 0.95,
  covers: ["logs", "logs"], windows: [3, 2], door: 1, pane: [0.85, 0.9], hasShutters: true, hasFlowers: true, hasRoofStones: true,
  colours: { walls: stone.grey, wood: timber.brown, tiles: timber.grey, stone: stone.grey, shutters: paint.red },
};

export const villageHouseForms: Record<string, VillageHouseForm> = {
  hs_chalet: chalet,
  hs_chalet_schnee: { ...chalet, rise: 3.3, isSnowy: true, colours: { ...chalet.colours, shutters: paint.red } },
  hs_almhuette: alm,
  hs_almhuette_schnee: { ...alm, rise: 2.5, isSnowy: true, hasRoofStones: false, colours: { ...alm.colours, shutters: paint.green } },
  hs_fischerhuette: {
    ...plain, front: "gable", plinth: 0.35, storeyM: 2.3, rise: 1.75, eaves: 0.35, verge: 0.4,
    covers: ["boards", "boards"], windows: [3, 2], door: 1, hasShutters: false, pane: [0.85, 0.95], isFishers: true,
    colours: { walls: walls.chalk, wood: paint.red, tiles: roofs.slate, stone: stone.grey, shutters: paint.blue },
  },
  hs_gasthaus: {
    ...plain, plinth: 0.36, storeyM: 2.9, rise: 4.3, eaves: 0.6, verge: 0.4,
    covers: ["plaster", "plaster", "boards"], windows: [5, 3], hasFlowers: true, isInn: true, hasStonework: true,
    colours: { walls: walls.cream, wood: timber.brown, tiles: roofs.darkRed, stone: stone.sand, shutters: paint.green },
  },
  hs_winzerhaus: {
    ...plain, plinth: 0.5, storeyM: 2.6, rise: 3.6, covers: ["plaster", "plaster", "plaster"], hasStonework: true, isVintners: true,
    colours: { walls: ochre, wood: timber.brown, tiles: roofs.orange, stone: stone.sand, shutters: paint.blue },
  },
  hs_strandhaus: {
    ...plain, plinth: 0.45, storeyM: 2.7, rise: 2.8, covers: ["boards", "boards"], porchM: 1.9, hasShutters: false,
    colours: { walls: white, wood: white, tiles: roofs.slate, stone: stone.grey, shutters: paint.blue },
  },
  cabin: {
    ...plain, front: "gable", plinth: 0.3, storeyM: 2.3, rise: 1.85, covers: ["logs", "logs"], windows: [3, 2], door: 1, porchM: 1.5, hasShutters: false, pane: [0.85, 0.9],
    colours: { walls: stone.grey, wood: timber.brown, tiles: roofs.slate, stone: stone.grey, shutters: paint.green },
  },
  cottage: { ...plain, hasStonework: true, rise: 3, hasFlowers: true, colours: { ...plain.colours, walls: walls.cream, tiles: roofs.darkRed, shutters: paint.blue } },
  house_a: { ...plain, front: "gable", rise: 2.5, covers: ["plaster", "boards"], windows: [3, 2], door: 1, hasFlowers: true },
  house_b: { ...plain, rise: 3.5, hasStonework: true, colours: { ...plain.colours, walls: walls.cream, tiles: roofs.orange, shutters: paint.brown } },
  house_c: {
    ...plain, front: "gable", hasStonework: true, storeyM: 2.45, rise: 2.3, covers: ["plaster", "plaster", "plaster"], windows: [3, 3], door: 1,
    colours: { ...plain.colours, shutters: paint.red },
  },
  shop_small: {
    ...plain, plinth: 0.18, storeyM: 2.95, rise: 2.2, windows: [3, 2], door: 1, isShop: true, hasShutters: false,
    colours: { ...plain.colours, walls: walls.cream, shutters: paint.red },
  },
  house_suburb_a: { ...plain, rise: 2.55, colours: { ...plain.colours, tiles: roofs.slate, shutters: paint.blue } },
  house_suburb_b: {
    ...plain, hasStonework: true, storeyM: 2.5, rise: 2.2, covers: ["plaster", "plaster", "plaster"], hasShutters: false,
    colours: { ...plain.colours, tiles: roofs.darkRed, shutters: paint.brown },
  },
  house_suburb_c: {
    ...plain, hasStonework: true, front: "gable", storeyM: 2.45, rise: 2.4, covers: ["plaster", "boards", "boards"], windows: [3, 3], door: 0, hasShutters: false,
    colours: { ...plain.colours, wood: timber.grey, tiles: roofs.slate },
  },
  nb_chalet: { ...chalet, plinth: 0.5, storeyM: 2.8, rise: 3.9, covers: ["plaster", "boards", "boards"], colours: { ...chalet.colours, wood: timber.dark, shutters: paint.red } },
  hs_bahnhof: {
    ...plain, plinth: 0.2, storeyM: 2.75, rise: 1.8, covers: ["plaster", "plaster", "plaster"], windows: [5, 2], porchM: 1.8,
    isStation: true, hasStonework: true, hasShutters: false,
    colours: { ...plain.colours, walls: walls.cream, tiles: roofs.slate },
  },
  hs_rathaus: {
    ...plain, plinth: 0.5, storeyM: 3.1, rise: 4.4, covers: ["plaster", "plaster", "plaster"], windows: [5, 3], pane: [0.95, 1.6],
    hasShutters: false, hasFlowers: true, hasStonework: true, crown: "turret",
    colours: { ...plain.colours, tiles: roofs.darkRed, stone: stone.sand, shutters: paint.red },
  },
  beach_hut: {
    ...plain, front: "gable", plinth: 0.15, storeyM: 2.2, rise: 0.95, eaves: 0.3, verge: 0.3,
    covers: ["boards", "boards"], windows: [1, 1], door: 0, hasShutters: false, isStriped: true, crown: "none",
    colours: { ...plain.colours, wood: paint.blue, tiles: roofs.slate, shutters: white },
  },
  beach_shack: {
    ...plain, front: "gable", plinth: 0.15, storeyM: 2.3, rise: 0.85, eaves: 0.3, verge: 0.3,
    covers: ["boards", "boards"], windows: [3, 1], door: 2, isShop: true, hasShutters: false, crown: "none",
    colours: { ...plain.colours, wood: timber.grey, tiles: roofs.slate, shutters: paint.blue },
  },
};
