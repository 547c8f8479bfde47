import { bench } from "../../../../tests/tools/bench";
import { whole } from "../../../core/steps";
import { detailImage } from "../../terrain/surface/worldImages";
import { asphaltSteps } from "./asphalt";
import { cobbleSteps } from "../../files/bakes/stones";

bench("baked surfaces", ({ time }) => {
  time("asphalt", () => whole(asphaltSteps()));
  const steps = asphaltSteps();
  time("asphalt, one step", () => steps.next());
  time("cobbles", () => whole(cobbleSteps()));
  time("detail of the ground", () => detailImage(512));
});
