import type { RouteSpec } from "../../records";
import type { RouteBuilder } from "../routeBuilder";
import { left, pineSlopes, right, snowForest, snowyValley, sparsePines } from "./presets";

/** Out through snowy woods, over the pass, and back past frozen lakes. */
export function raureif(route: RouteBuilder): RouteSpec {
  return route
    .alt(1080).village(right, 9, true).landmark("market", left, 20).s(300).fit(800).landmark("tower", left, 90)
    .zone(snowForest).wander(660, snowyValley).alt(1112).wander(1530, snowyValley)
    .alt(1098).lake(right, 420, { gap: 85, drop: 3.6, depth: 3 }).wander(1420, snowyValley)
    .alt(1140).zone(sparsePines).through(left, 5, false, 40).wander(1600, snowyValley)
    .alt(1185).landmark("cabin", left, 60).wander(500, snowyValley)

    .alt(1192).zone(pineSlopes).s(300, 4).c(-30, 200, 5).s(400, 7).hairpins(5, 230, 8.5, 6, right, 26)
    .zone(sparsePines).s(300, 9).s(150, 9.5).c(30, 180, 7).s(350, 7.5).s(300, 5).s(250, 0.5)
    .s(300, -5).c(35, 220, -7).s(400, -8.5).hairpins(4, 260, -8.5, -6, left, 27)
    .zone(pineSlopes).s(400, -7).c(-35, 300, -6).s(500, -5).s(400, -3).landmark("tower", right, 80)
    .c(90, 700).alt(1205).fit(400).landmark("cabin", right, 45).c(90, 700)

    .alt(1200).zone(sparsePines).wander(1170, snowyValley)
    .alt(1182).village(right, 7, true).wander(880, { dev: 22 })
    .alt(1165).lake(right, 480, { gap: 70, drop: 2, depth: 3 }).wander(2680, { dev: 18 })
    .alt(1180).zone(pineSlopes).through(left, 5, false, 35).wander(900, snowyValley)
    .alt(1168).wander(780, snowyValley)
    .alt(1152).lake(left, 320, { gap: 60, drop: 2, depth: 3 }).landmark("snowmen", right, 38).wander(900, { dev: 22 })
    .alt(1160).zone(sparsePines).landmark("cabin", left, 55).wander(990, snowyValley)
    .river({ angle: 70, width: 6, depth: 4, bank: 0.6, length: 1600 }).wander(960, snowyValley)
    .alt(1110).zone(pineSlopes).landmark("church", right, 70).wander(830, snowyValley)
    .alt(1092).lake(left, 360, { gap: 62 }).wander(1550, { dev: 18 })
    .village(right, 4).wander(620, snowyValley)
    .alt(1096).c(90, 1300).alt(1078).zone().c(90, 1300).alt(1076).s(300)
    .build([0, 0], 0, 14);
}
