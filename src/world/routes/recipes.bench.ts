import { bench } from "../../../tests/tools/bench";
import { spiegelsee } from "./recipes/spiegelsee";
import { weitblick } from "./recipes/weitblick";
import { RouteBuilder } from "./routeBuilder";
import { RouteIndex } from "./routeIndex";
import { RoutePath } from "./routePath";

bench("routes", ({ time }) => {
  const loop = { id: "weitblick", loop: true, ...weitblick(new RouteBuilder(4409)) };
  const path = new RoutePath(loop);
  const index = new RouteIndex(path);
  let at = 0;
  time("recipe of 27 km", () => spiegelsee(new RouteBuilder(1201)));
  time("recipe of 100 km, gently bent", () => weitblick(new RouteBuilder(4409)));
  time("samples of 100 km", () => new RoutePath(loop));
  time("index of 100 km", () => new RouteIndex(path));
  time("1000 times the nearest road", () => {
    for (let i = 0; i < 1000; i++) {
      at += 37;
      index.nearest(path.xs[at % path.count] + 20, path.zs[at % path.count], 40);
    }
  });
});
