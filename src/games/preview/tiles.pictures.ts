import type { Picture } from "../../../tests/tools/pictures";

/**
 * Picture for a game's tile: a moment worth playing for, and the corner of the frame from which it is cut. Tiles show
 * only the middle of the picture, 933 pixels wide.
 */
const tile = (id: string, moment: string, closer: number, left: number, top: number): Picture => ({
  name: `games-tile-${id}`,
  address: `/app/src/games/preview/?game=${id}&closer=${closer}&${moment}`,
  asset: `illustrations/spiele/${id}.webp`,
  languages: ["de"],
  sizes: [{ width: 1200, height: 525 }],
  async show(page) {
    await page.locator("body[data-ready]").waitFor({ state: "attached", timeout: 300_000 });
    await page.evaluate(([x, y]) => scrollTo(x, y), [left, top]);
  },
});

export default [
  tile("flight", "tile=3.95&until=ring&nth=8&earlier=0.3", 1.7, 290, 230),
  tile("sprint", "tile=0&until=finish&earlier=1.1", 1.2, 120, 60),
  tile("beat", "tile=0&until=feverEnd&nth=2&earlier=0.3", 1.1, 60, 30),
  tile("avalanche", "tile=0&until=perfect&nth=5&earlier=0.04", 1.3, 0, 90),
];
