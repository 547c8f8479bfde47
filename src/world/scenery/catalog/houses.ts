import { entry } from "./catalogEntry";

export const houses = [
  entry("hs_fachwerk_giebel", "house", 10.8, ["hills", "farmland", "lake", "vineyard"], { low: true }),
  entry("hs_fachwerk_traufe", "house", 10.8, ["hills", "farmland", "lake", "vineyard"], { low: true }),
  entry("hs_bauernhaus", "farmhouse", 10.5, ["farmland", "hills", "lake"], { low: true }),
  entry("hs_hof", "farmhouse", 10.2, ["farmland", "hills"], { weight: 0.6, low: true }),
  entry("hs_scheune_rot", "barn", 12.1, ["farmland", "hills", "lake"], { low: true }),
  entry("hs_scheune_holz", "barn", 10.2, ["alpine", "hills", "farmland", "winter"], { low: true }),
  entry("hs_stall", "barn", 8.1, ["farmland", "hills", "alpine"], { weight: 0.7, low: true }),
  entry("hs_almhuette", "hut", 6.5, ["alpine"], { low: true }),
  entry("hs_almhuette_schnee", "hut", 6.7, ["winter"], { low: true }),
  entry("hs_chalet", "house", 9.6, ["alpine"], { low: true }),
  entry("hs_chalet_schnee", "house", 9.9, ["winter"], { low: true }),
  entry("hs_strandhaus", "house", 6.6, ["coast", "lake"], { low: true }),
  entry("hs_fischerhuette", "hut", 5.2, ["coast", "lake"], { low: true }),
  entry("hs_winzerhaus", "house", 10, ["vineyard"], { low: true }),
  entry("hs_kapelle", "church", 12.7, ["alpine", "hills", "farmland", "vineyard", "lake"], { low: true }),
  entry("hs_kapelle_schnee", "church", 12.7, ["winter"], { low: true }),
  entry("hs_dorfkirche", "church", 28.6, ["hills", "farmland", "lake", "vineyard", "coast"], { low: true }),
  entry("hs_kirche_zwiebel", "church", 24.7, ["alpine", "winter"], { low: true }),
  entry("hs_gasthaus", "house", 11.6, ["hills", "farmland", "lake", "vineyard", "alpine"], { weight: 0.5, low: true }),
  entry("hs_bahnhof", "landmark", 8.3, ["hills", "farmland", "lake", "vineyard", "alpine", "coast"], {
    weight: 0.3,
    low: true,
  }),
  entry("hs_rathaus", "landmark", 16.6, ["hills", "farmland", "lake", "vineyard"], { weight: 0.3, low: true }),
];
