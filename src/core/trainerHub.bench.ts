import { bench } from "../../tests/tools/bench";
import { bytesPerCall } from "../../tests/tools/bytesPerCall";
import { FakeTrainer } from "../../tests/tools/fakeDrivers";
import { defaultRiderModel } from "./riderModel";
import { integrateSpeed, speedForPower } from "./ridePhysics";
import { sleep } from "./sleep";
import { TrainerHub } from "./trainerHub";

// The clock stands still, so the first command never has to be repeated: each tick works out a command, but sends
// nothing.
const hub = new TrainerHub({
  saveSettings: () => undefined,
  onNextFrame: (run) => {
    run();
  },
  steadyMs: () => 0,
});
hub.setTrainer(new FakeTrainer());
hub.setTarget({ kind: "ride", gradePct: 3, windMs: 1 });

let speedMs = 0;
function integrate(): void {
  speedMs = integrateSpeed(defaultRiderModel, speedMs, 250, 3, 0.25);
}
function settle(): void {
  speedMs = speedForPower(defaultRiderModel, 250, 3);
}
function tick(): void {
  hub.tick();
}
const hundred = (step: () => void) => () => {
  for (let i = 0; i < 100; i++) step();
};

bench("trainer hub", async ({ count, time }) => {
  tick();
  await sleep(100);
  count("bytes per integrateSpeed", bytesPerCall(integrate), 512);
  count("bytes per speedForPower", bytesPerCall(settle), 512);
  count("bytes per tick", bytesPerCall(tick), 2048);
  time("100 × integrateSpeed", hundred(integrate));
  time("100 × speedForPower", hundred(settle));
  time("100 ticks", hundred(tick));
});
