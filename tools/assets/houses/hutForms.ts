import type { HutForm } from "./huts";

const shelter: HutForm = {
  walls: "logs",
  front: "eaves",
  inside: "bench",
  wallTop: 2.15,
  eaves: 0.45,
  verge: 0.4,
  tiles: "grey",
};

export const hutForms: Record<string, HutForm> = {
  nb_heustadel: { walls: "logs", front: "gable", inside: "hay", wallTop: 2, eaves: 0.5, verge: 0.45, tiles: "grey" },
  na_schutzhuette: shelter,
  na_schutzhuette_schnee: { ...shelter, isSnowy: true },
  barn_open: { walls: "boards", front: "eaves", inside: "bales", wallTop: 3, eaves: 0.5, verge: 0.4, tiles: "red" },
  nb_unterstand: {
    walls: "boards",
    front: "eaves",
    inside: "bales",
    wallTop: 2.05,
    eaves: 0.35,
    verge: 0.25,
    tiles: "grey",
  },
};
