import type { RouteSpec } from "../../records";
import type { RouteBuilder } from "../routeBuilder";
import { left, mixedWoods, orchardLand, poplarMeadow, right, vinePoplars, vineyardHills } from "./presets";

/** Through vineyards and orchards, and over the castle's hill. */
export function rebenhang(route: RouteBuilder): RouteSpec {
  return route
    .alt(186).village(right, 9, true).landmark("market", left, 20).zone(poplarMeadow).s(300).fit(1200)
    .river({ angle: 70, width: 16, depth: 7, bank: 0.45, length: 3000 }).wander(2200, { dev: 18 })
    .alt(182).landmark("cabin", right, 45).zone(vinePoplars).wander(1230, vineyardHills)
    .alt(205).through(left, 6, false, 45).wander(500, vineyardHills).alt(228).wander(780, vineyardHills)
    .alt(198).c(90, 600).alt(200).fit(800).wander(570, vineyardHills)
    .alt(245).zone(orchardLand).wander(550, vineyardHills)
    .alt(290).village(right, 7, true).landmark("fountain", left, 20).wander(570, vineyardHills).alt(305).c(60, 400)

    .alt(312).zone(vinePoplars).s(250, 5).c(-30, 160, 6).s(250, 7.5).hairpins(4, 190, 8.5, 6, right, 26)
    .s(200, 9.5).c(30, 120, 6).s(250, 5).s(200, 2).landmark("castle", left, 170).landmark("gnome", right, 60)
    .s(250, -3).c(-35, 180, -6).s(350, -7.5).c(30, 160, -6).s(300, -6).s(400, -5).c(5, 300, -4).s(500, -4)

    .wander(610, vineyardHills).alt(320).landmark("church", right, 70).wander(550, vineyardHills).c(-45, 400)
    .alt(305).zone(mixedWoods).wander(1010, vineyardHills).alt(262).pond(80, 36).wander(500, vineyardHills)
    .alt(255).c(90, 500).alt(262).zone(vinePoplars).through(left, 6, true, 40).wander(780, vineyardHills)
    .alt(290).landmark("tower", right, 120).wander(700, vineyardHills).alt(268).wander(840, vineyardHills).alt(282).wander(1320, vineyardHills)
    .alt(240).c(75, 500).alt(236).zone(orchardLand).village(right, 8, true).landmark("market", left, 20).wander(1170, vineyardHills)
    .alt(225).wander(760, vineyardHills).lakeFlat(right, 380, 214, { boats: 2 }).landmark("cabin", left, 90).wander(930, vineyardHills)
    .alt(196).c(45, 500).alt(198).zone(vinePoplars).river({ angle: 80, width: 8, depth: 6, bank: 0.55, length: 2200 }).wander(2080, vineyardHills)
    .alt(232).village(left, 5).wander(690, vineyardHills)
    .alt(205).c(45, 600).alt(190).zone(poplarMeadow).s(300)
    .build([0, 0], 0);
}
