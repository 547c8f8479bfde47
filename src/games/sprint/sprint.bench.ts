import { bench } from "../../../tests/tools/bench";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { countingCanvas } from "../../../tests/tools/countingCanvas";
import { gameView, paintedBackdrop } from "../../../tests/tools/gameFrames";
import { defaultGameConfig } from "../kit/defaultConfig";
import { ScriptedPlay } from "../preview/scriptedPlay";
import script from "./scriptedRider";
import { createSprint, stepSprint } from "./sprintRules";
import { paintSprintPictures, sprintBackdrop } from "./track/art/sprintBackdrop";

const state = createSprint(defaultGameConfig);
const rider = { powerW: 200, cadenceRpm: 90, gear: 12, held: new Set<never>() };

/** Takes one step of an endless race. */
function step(): void {
  stepSprint(state, rider, 1 / 120);
  if (state.raceT > 20) state.raceT = 15;
  for (const racer of state.racers) if (racer.x > 150) racer.x -= 100;
  state.events.length = 0;
}

bench("sprint", ({ count, time }) => {
  count("bytes per step", bytesPerCall(step), 512);
  const { ctx, counts } = countingCanvas();
  const view = gameView();
  sprintBackdrop.current = paintedBackdrop(paintSprintPictures, view);
  const newPlay = () => new ScriptedPlay(script, { ...defaultGameConfig, seed: 7 });
  let play = newPlay();
  function frame(): void {
    play.session.draw(ctx, view);
  }
  // Plays a whole game first: code that has just begun to run leaves more garbage.
  for (; !play.session.over; play.pass(0.1)) frame();
  play = newPlay();
  play.pass(15);
  count("bytes per frame", bytesPerCall(frame));
  // The crowd stands on both sides now.
  play.pass(16);
  Object.assign(counts, { fills: 0, strokes: 0, images: 0 });
  frame();
  count("fills, strokes and images of a frame", counts.fills + counts.strokes + counts.images, 1500);
  time("frame", frame);
  time("100 steps", () => {
    for (let i = 0; i < 100; i++) step();
  });
});
