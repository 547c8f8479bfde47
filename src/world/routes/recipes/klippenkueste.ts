import type { RouteSpec } from "../../records";
import type { RouteBuilder } from "../routeBuilder";
import { cliffRoad, cliffTop, coastPines, countryside, heath, left, meadowLand, openFields, pineWoods, right, rollingHills } from "./presets";

/** Lakes on the sea's side are bays: part of the sea. */
export function klippenkueste(route: RouteBuilder): RouteSpec {
  return route
    .alt(6).village(right, 10, true).landmark("market", right, 20).coast(left, 2).s(250).fit(800).zone(coastPines).wander(900, { dev: 6 })
    .alt(6).lake(left, 700, { gap: 55, drop: 4, depth: 12, boats: 4 }).landmark("pier", left, 55).wander(2500, { dev: 6 })
    .alt(6).lake(left, 650, { gap: 55, drop: 4, depth: 12, boats: 2 }).wander(1100, cliffRoad)
    .alt(14).zone(cliffTop).wander(1320, cliffRoad).alt(46).wander(1180, cliffRoad).alt(48).landmark("lighthouse", left, 110)
    .wander(780, cliffRoad).alt(30).wander(960, cliffRoad)
    .alt(12).zone(coastPines).wander(650, cliffRoad)
    .lake(left, 800, { gap: 55, drop: 6, depth: 12, boats: 5 }).village(left, 8, true).landmark("pier", left, 55).wander(1000, cliffRoad)
    .alt(14).wander(800, cliffRoad).alt(18).wander(1100, cliffRoad)
    .alt(42).zone(cliffTop).wander(500, { dev: 6 }).alt(44).lake(left, 900, { gap: 110, drop: 42, depth: 14 }).wander(2200, { dev: 6 })
    .alt(48).lake(left, 750, { gap: 110, drop: 46, depth: 14 }).landmark("tower", right, 80).wander(2050, { dev: 6 })
    .alt(40).lake(left, 800, { gap: 110, drop: 38, depth: 14 }).wander(900, cliffRoad)
    .alt(36).wander(850, cliffRoad).alt(16).wander(570, cliffRoad)
    .alt(10).zone(coastPines).lake(left, 700, { gap: 55, drop: 6, depth: 12, boats: 3 }).village(right, 7, true).landmark("cabin", left, 70)
    .wander(990, cliffRoad).lake(left, 600, { gap: 55, drop: 4, depth: 12, boats: 2 }).landmark("seaSerpent", left, 112).wander(880, cliffRoad)
    .alt(8).coastEnd()

    .c(90, 700).alt(20).zone(openFields).landmark("tower", right, 90, 1400).fit(600).wander(1450, countryside)
    .alt(60).through(left, 6, true, 40).wander(1380, countryside).alt(105).windpark(5).wander(1520, countryside).alt(150).c(90, 700)
    .alt(160).landmark("church", left, 70).zone(meadowLand).wander(1580, countryside)
    .alt(135).river({ angle: 75, width: 10, depth: 7, bank: 0.5, length: 2400 }).wander(1300, countryside)
    .alt(150).landmark("pylons", right, 120).wander(1100, countryside).alt(160).bends(4, 70, 60, 260).village(right, 7).wander(1300, countryside)
    .alt(185).zone(pineWoods).wander(1100, countryside).lakeFlat(left, 350, 175, { boats: 1, ahead: 20_200 }).wander(1240, countryside)
    .alt(200).wander(1500, rollingHills).alt(262).landmark("castle", right, 170).wander(820, rollingHills).alt(270).wander(1400, rollingHills)
    .alt(215).zone(openFields).wander(2090, countryside)
    .alt(160).village(left, 8, true).wander(1000, countryside)
    .river({ angle: 105, width: 9, depth: 7, bank: 0.55, length: 2200 }).wander(1020, countryside)
    .alt(130).wander(1200, countryside).alt(150).zone(heath).wander(1140, countryside).alt(165).landmark("tower", left, 100).wander(1780, countryside)
    .alt(150).c(90, 700).alt(140).zone(meadowLand).wander(1660, countryside).alt(105).village(right, 6).wander(1640, countryside)
    .alt(60).wander(1300, countryside).alt(20).c(90, 700).alt(7).zone().s(250)
    .build([0, 0], 0, 18);
}
