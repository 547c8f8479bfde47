import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import type { Circle } from "../../records";
import { routeEntryById } from "../../routes/catalog";
import { placeBeside } from "../../scenery/placement/housePlot";
import { cityKeepouts } from "../cityKeepouts";
import { standingBlocks } from "../houses/backgroundBlocks";
import { inSightWedge, siteSightWedges } from "../street/sightWedges";

const city = buildWorldLayout(routeEntryById("domrunde")!);
const planted = whole(cityKeepouts(city)).filter(({ plant }) => plant);
const isNear = (x: number, z: number, metres: number) => (other: Circle) =>
  Math.hypot(other.x - x, other.z - z) < metres;

it("trees stand around nearly all houses behind the streets, and in none of them", () => {
  const houses = city.sections.slice(9, 12).flatMap((section) => whole(standingBlocks(city, section, () => false)));
  let bare = 0;
  for (const { x, z, w, d, ax, az } of houses) {
    const beside = planted.filter(isNear(x, z, Math.hypot(w, d) / 2 + 6));
    if (beside.length === 0) bare++;
    const around = [-0.5, -0.25, 0, 0.25, 0.5].flatMap((along) =>
      [-0.5, -0.25, 0, 0.25, 0.5].map((across) =>
        placeBeside({ x, z, yaw: -Math.atan2(az, ax) }, along * w, across * d),
      ),
    );
    expect(around.filter(([px, pz]) => beside.some(isNear(px, pz, 0.9)))).toEqual([]);
  }
  expect(bare / houses.length).toBeLessThan(0.1);
});

it("they leave roads, the river and the views of great sights free", () => {
  const views = siteSightWedges(city);
  const inTheWay = planted.filter(
    ({ x, z }) => city.grid.dRoadAt(x, z) < 11 || city.field.riverClear(x, z) < 11 || inSightWedge(views, x, z, 0),
  );
  expect(inTheWay).toEqual([]);
});

it("the meadow at the town's edge has groups of trees", () => {
  const { x, z, dirX, dirZ } = city.route.pointAt(14_650);
  const left = planted.filter((tree) => isNear(x, z, 300)(tree) && (tree.z - z) * dirX - (tree.x - x) * dirZ < 0);
  expect(left.length).toBeGreaterThan(60);
});
