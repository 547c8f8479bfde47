import { metal, paint, roofs, stone, timber, walls } from "../kit/building/colours";
import type { BarnForm } from "./barns";

export const barnForms: Record<string, BarnForm> = {
  hs_scheune_rot: {
    wallTop: 4.7, eaves: 0.5, verge: 0.45, foot: 0.5, footOf: "stein_sockel", roof: "dach_schiefer", gate: [3.5, 3.5],
    windows: { count: 4, y: 1.9, width: 1, height: 1.1 }, vent: 1.5,
    colours: { boards: paint.red, trim: walls.chalk, tiles: roofs.slate, foot: stone.grey },
  },
  hs_scheune_holz: {
    wallTop: 4.5, eaves: 0.6, verge: 0.55, foot: 1.2, footOf: "stein_sockel", roof: "dach_ziegel", gate: [3.4, 3.4], windows: { count: 2, y: 2.6, width: 0.8, height: 0.7 },
    colours: { boards: timber.grey, trim: timber.brown, tiles: roofs.darkRed, foot: stone.grey },
  },
  hs_stall: {
    wallTop: 3.9, eaves: 0.6, verge: 0.5, foot: 2.75, footOf: "putz_wand", roof: "dach_ziegel", gate: [2.8, 2.7], windows: { count: 6, y: 1.35, width: 1.1, height: 0.8 },
    colours: { boards: timber.brown, trim: timber.dark, tiles: roofs.red, foot: walls.chalk },
  },
  silo_house: {
    wallTop: 3.7, eaves: 0.4, verge: 0.4, foot: 0.5, footOf: "stein_sockel", roof: "dach_ziegel", gate: [2.6, 2.8], windows: { count: 2, y: 1.5, width: 0.85, height: 0.85 },
    colours: { boards: paint.red, trim: walls.chalk, tiles: roofs.slate, foot: stone.grey },
  },
  barn: {
    wallTop: 3.7, eaves: 0.5, verge: 0.45, foot: 0.45, footOf: "stein_sockel", roof: "dach_schiefer", gate: [3, 2.9], windows: { count: 3, y: 1.6, width: 0.9, height: 0.9 },
    colours: { boards: paint.brown, trim: walls.cream, tiles: metal.zinc, foot: stone.grey },
  },
  barn_small: {
    wallTop: 2.9, eaves: 0.45, verge: 0.4, foot: 0.5, footOf: "stein_sockel", roof: "dach_ziegel", gate: [2.4, 2.4], windows: { count: 2, y: 1.3, width: 0.8, height: 0.8 },
    colours: { boards: timber.grey, trim: timber.dark, tiles: roofs.red, foot: stone.sand },
  },
  na_bootsschuppen: {
    wallTop: 2.4, eaves: 0.4, verge: 0.35, foot: 0.25, footOf: "stein_sockel", roof: "dach_ziegel", gate: [2.6, 2.2], windows: { count: 2, y: 1.05, width: 0.8, height: 0.7 },
    colours: { boards: timber.grey, trim: paint.green, tiles: roofs.darkRed, foot: stone.grey },
  },
  na_weinberghaus: {
    wallTop: 1.95, eaves: 0.25, verge: 0.22, foot: 1.9, footOf: "stein_sockel", roof: "dach_ziegel", gate: [0.95, 1.8], windows: { count: 1, y: 0.9, width: 0.5, height: 0.6 },
    colours: { boards: paint.green, trim: timber.brown, tiles: roofs.orange, foot: stone.sand },
  },
  nb_fischerhuette: {
    wallTop: 1.95, eaves: 0.25, verge: 0.25, foot: 0.2, footOf: "stein_sockel", roof: "dach_schiefer", gate: [1.1, 1.8], windows: { count: 1, y: 0.9, width: 0.7, height: 0.7 },
    colours: { boards: paint.blue, trim: walls.chalk, tiles: roofs.slate, foot: stone.grey },
  },
};
