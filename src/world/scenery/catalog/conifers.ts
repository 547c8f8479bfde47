import { entry } from "./catalogEntry";

export const conifers = [
  entry("tn_fichte", "conifer", 16, ["alpine", "hills", "lake"], { weight: 1.4, low: true }),
  entry("tn_fichte_jung", "conifer", 4.5, ["alpine", "hills", "lake"], { weight: 0.6, low: true }),
  entry("tn_tanne", "conifer", 18, ["alpine", "hills", "lake"], { weight: 0.9, low: true }),
  entry("tn_kiefer", "conifer", 15, ["lake", "hills", "alpine"], { weight: 0.8, low: true }),
  entry("tn_kiefer_knorrig", "conifer", 7, ["canyon", "hills"], { low: true }),
  entry("tn_laerche", "conifer", 15, ["alpine", "hills", "lake"], { weight: 0.7, low: true }),
  entry("tn_laerche_gold", "conifer", 15, ["alpine", "hills"], { weight: 0.35, low: true }),
  entry("tn_zirbe", "conifer", 10, ["alpine"], { weight: 0.8, low: true }),
  entry("tn_latsche", "bush", 1.8, ["alpine"], { low: true }),
  entry("tn_fichte_duerr", "conifer", 11, ["alpine", "canyon", "winter"], { weight: 0.15, low: true }),
  entry("tn_fichte_schnee", "conifer", 15, ["winter"], { weight: 1.4, low: true }),
  entry("tn_tanne_schnee", "conifer", 17, ["winter"], { low: true }),
  entry("tn_kiefer_schnee", "conifer", 13, ["winter"], { weight: 0.6, low: true }),
  entry("tn_latsche_schnee", "bush", 1.6, ["winter"], { low: true }),
  entry("tn_laubbaum_kahl", "tree", 10, ["winter", "hills"], { weight: 0.3, low: true }),
  entry("tn_laubbaum_kahl_schnee", "tree", 10, ["winter"], { weight: 0.8, low: true }),
];
