import { expect, it } from "vitest";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { sectionIndexAt } from "../../landscape/worldSections";
import { besideRoute } from "../../routes/besideRoute";
import { routeEntryById } from "../../routes/catalog";
import { cityReserves } from "./cityReserves";
import { triangleSite } from "./fairTower";
import { isSightPaved } from "./sightPaving";
import { mainStationSite } from "./stationSquare";

const city = buildWorldLayout(routeEntryById("domrunde")!);

it("the musical dome stands beside the station, the fair tower before the triangle", () => {
  const station = city.scenery.citySites().find(({ kind }) => kind === "hbf")!;
  const section = sectionIndexAt(city, station.at);
  const square = mainStationSite(city, section)!;
  expect([Math.round(square.x), Math.round(square.z)]).toEqual([-158, -1230]);
  expect(mainStationSite(city, section + 1)).toBeNull();
  const tower = triangleSite(city)!;
  expect([Math.round(tower.x), Math.round(tower.z)]).toEqual([652, -236]);
});

it("square, arena, railway and hidden scenes all keep their ground free", () => {
  const circles = cityReserves(city);
  expect([circles.length, circles.filter(({ ohneHaeuser }) => ohneHaeuser).length]).toEqual([33, 20]);
  expect(cityReserves(city)).toBe(circles);
});

it("the country has nothing of all that", () => {
  const country = buildWorldLayout(routeEntryById("rebenhang")!);
  expect([mainStationSite(country, 0), triangleSite(country), cityReserves(country)]).toEqual([null, null, []]);
});

it("no grass grows before the station, nor around a crane house", () => {
  const paved = (atM: number, lateralM: number) => {
    const { x, z } = besideRoute(city.route, atM, lateralM);
    return isSightPaved(city, x, z);
  };
  expect(
    [
      [7954, -12],
      [7954, -6],
      [669, 30],
      [669, 20],
      [669, 75],
      [669, 90],
    ].map(([atM, lateralM]) => paved(atM, lateralM)),
  ).toEqual([true, false, true, false, false, true]);
});
