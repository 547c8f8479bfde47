import type { CityRow, RouteSpec } from "../../records";
import type { RouteBuilder } from "../routeBuilder";
import { cityLook } from "../themes/city";
import { cityBare, cityPark, cityTrees, left, right } from "./presets";

const blocksLeft: CityRow = { side: left, front: 14, depth: 16, style: "block" };
const blocksRight: CityRow = { ...blocksLeft, side: right };
const offices: CityRow = { side: right, front: 16, depth: 20, style: "office" };
const oldTown: CityRow = { side: left, front: 12, depth: 11, style: "altstadt" };

/** What the river's two pieces have in common: one lies to the north, one to the south. */
const river = { width: 220, bank: 0.9 };

const corner = (route: RouteBuilder, side: -1 | 1) => route.c(90 * side, 110);
/** Moves the road over to `side`. */
const chicane = (route: RouteBuilder, side: -1 | 1) =>
  route
    .c(35 * side, 110)
    .s(35)
    .c(-35 * side, 110);

/**
 * The river has fixed coordinates, while bridges, squares and ships are placed from the road: whoever changes a length
 * moves them away from the river.
 */
export function domrunde(route: RouteBuilder): RouteSpec {
  // Along the harbour and the old town.
  route.alt(53).zone(cityTrees).rows(0, blocksLeft).s(60);
  chicane(route, left)
    .alt(47)
    .site("kranhaus", right, 112, { ahead: 210, r: 30, vor: 180 })
    .site("kranhaus", right, 88, { ahead: 325, r: 30, vor: 1940 })
    .site("kranhaus", right, 62, { ahead: 440, r: 30, vor: 410 })
    .site("ship", right, 250, { ahead: 225, r: 0 })
    .site("schoko", right, 110, { ahead: 560, r: 60, vor: 180 })
    .rows(625, oldTown)
    .s(565);
  chicane(route, right)
    .alt(46.2)
    .site("deutzerBruecke", right, 190, { ahead: 25, r: 0, rot: 90 })
    .site("grossStMartin", left, 98, { ahead: 185, r: 34 })
    .s(363)
    .alt(46.2);

  // West through the town, then around the park.
  corner(route, left).zone(cityBare).rows(0, blocksLeft, blocksRight).fit(1200).alt(57).zone(cityPark).rows(0);
  corner(route, right).s(740).lake(left, 90, { gap: 60, drop: 2.5, depth: 4 }).s(740);
  corner(route, right)
    .zone(cityBare)
    .rows(0, blocksLeft, offices)
    .site("colonius", left, 70, { ahead: 500, r: 26, vor: 460 })
    .s(1026);

  // Past the cathedral and over the railway bridge.
  corner(route, right).s(1099);
  corner(route, left)
    .site("dom", right, 86, { ahead: 450, r: 105, vor: 380 })
    .site("hbf", left, 82, { ahead: 470, r: 72 })
    .s(592)
    .alt(47.4)
    .riverPts(
      [
        [-160, -4800],
        [-60, -3900],
        [0, -3100],
        [0, -2300],
        [0, -1500],
        [0, -700],
        [0, -120],
      ],
      { ...river, depth: 5, ahead: 150 },
    )
    .site("hohenzollern", right, 0, { ahead: 150, r: 0, vor: 150 })
    .s(230)
    .alt(47.4)
    .zone(cityPark)
    .rows(0, offices);

  // Down the other bank and back through the suburbs.
  corner(route, left)
    .alt(46.2)
    .site("ship", left, 190, { ahead: 420, r: 0 })
    .site("seilbahn", right, 40, { ahead: 800, r: 16, vor: 110, rot: 90 })
    .s(2090);
  // This altitude also sets the river's level here: ships count on 40.4 m.
  corner(route, right).alt(46.33).s(480);
  corner(route, right).village(left, 7).fit(1250);
  corner(route, right)
    .site("triangle", right, 210, { ahead: 480, r: 26 })
    .s(240)
    .village(left, 6)
    .s(240)
    .zone(cityTrees)
    .rows(0);

  // Up the ramp to the last bridge.
  corner(route, left).s(500).alt(47).s(270).alt(56);
  corner(route, right)
    .alt(58)
    .riverPts(
      [
        [0, -300],
        [0, 400],
        [0, 1100],
        [40, 1800],
        [180, 2600],
        [400, 3400],
      ],
      { ...river, depth: 5.15, ahead: 80 },
    )
    .site("severin", right, 0, { ahead: 80, r: 0, vor: 150 })
    .s(160);
  return { ...corner(route, right).build([-190, 690], 270), look: cityLook };
}
