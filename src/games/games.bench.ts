import { vi } from "vitest";
import { bench } from "../../tests/tools/bench";
import { bytesPerCall } from "../../tests/tools/bytesPerCall";
import { countingCanvas } from "../../tests/tools/countingCanvas";
import { gameView } from "../../tests/tools/gameFrames";
import { defaultGameConfig } from "./kit/defaultConfig";
import { ScriptedPlay } from "./preview/scriptedPlay";
import { gameScripts } from "./preview/scripts";

const still = { a: 1, b: 0, c: 0, d: 1, e: 0, f: 0 };

/** Paints nothing, but lets games believe that they have all their pictures. */
function brush() {
  const { ctx, counts } = countingCanvas();
  return { ctx: Object.assign(ctx, { getTransform: () => still }), counts };
}

for (const [id, script] of gameScripts) {
  bench(`the game "${id}"`, ({ count, time }) => {
    vi.stubGlobal("document", {
      createElement: () => ({ width: 0, height: 0, getContext: () => brush().ctx }),
      documentElement: { dataset: {} },
    });
    try {
      const run = new ScriptedPlay(script, { ...defaultGameConfig, difficulty: "hard", seed: 7 });
      const view = gameView();
      while (!run.session.prepare(view, 1000));
      const { ctx, counts } = brush();
      let most = 0;
      while (run.playedS < 60 && !run.session.over) {
        run.pass(1 / 30);
        view.time += 1 / 30;
        Object.assign(counts, { fills: 0, strokes: 0, images: 0 });
        run.session.draw(ctx, view);
        most = Math.max(most, counts.fills + counts.strokes + counts.images);
      }
      const draw = () => run.session.draw(ctx, view);
      count("fills, strokes and images of a frame", most, 1500);
      count("bytes that a frame leaves", bytesPerCall(draw), 1300);
      time("a frame, without painting it", draw);
      time("a step, ten times", () => run.pass(1 / 12));
    } finally {
      vi.unstubAllGlobals();
    }
  });
}
