import { bench } from "../../../../tests/tools/bench";
import { detailImage } from "../../terrain/surface/worldImages";
import { asphaltSteps } from "./asphalt";
import { cobbleSteps, finish } from "../../files/bakes/stones";

bench("baked surfaces", ({ time }) => {
  time("asphalt", () => finish(asphaltSteps()));
  const steps = asphaltSteps();
  time("asphalt, one step", () => steps.next());
  time("cobbles", () => finish(cobbleSteps()));
  time("detail of the ground", () => detailImage(512));
});
