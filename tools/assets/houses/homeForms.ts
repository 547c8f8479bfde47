import { paint, roofs, stone, timber, walls } from "../kit/building/colours";
import type { FarmhouseForm } from "./farmhouse";
import type { HomeForm } from "./home";

export const homeForms: Record<string, HomeForm> = {
  hs_fachwerk_giebel: {
    width: 7.5, length: 8.76, front: "gable", height: 10.8, plinth: 0.34, storeyM: 2.58, storeys: 2, rise: 4.6, eaves: 0.55, verge: 0.4, bays: [5, 6],
    colours: { walls: walls.chalk, timber: timber.dark, tiles: roofs.red, stone: stone.sand, shutters: paint.green },
  },
  hs_fachwerk_traufe: {
    width: 7.3, length: 8.76, front: "eaves", height: 10.8, plinth: 0.34, storeyM: 2.52, storeys: 2, rise: 4.5, eaves: 0.55, verge: 0.4, bays: [5, 7],
    colours: { walls: walls.cream, timber: timber.brown, tiles: roofs.darkRed, stone: stone.grey, shutters: paint.red },
  },
  houses_timber: {
    width: 6.7, length: 7.96, front: "eaves", height: 7, plinth: 0.3, storeyM: 2.5, storeys: 1, rise: 3.5, eaves: 0.55, verge: 0.4, bays: [5, 7],
    colours: { walls: walls.chalk, timber: timber.dark, tiles: roofs.red, stone: stone.grey, shutters: paint.brown },
  },
};

export const farmhouseForms: Record<string, FarmhouseForm> = {
  hs_bauernhaus: {
    width: 8.3, length: 11.2, home: 0.58, height: 10.5, plinth: 0.3, storeyM: 2.65, rise: 3.9, eaves: 0.75, verge: 0.4,
    colours: { walls: walls.chalk, boards: timber.brown, tiles: roofs.darkRed, stone: stone.grey, shutters: paint.green },
  },
  hs_hof: {
    width: 10, length: 14.16, home: 0.5, height: 10.2, plinth: 0.3, storeyM: 2.6, rise: 3.85, eaves: 0.75, verge: 0.4,
    colours: { walls: walls.cream, boards: timber.grey, tiles: roofs.red, stone: stone.sand, shutters: paint.red },
  },
};
