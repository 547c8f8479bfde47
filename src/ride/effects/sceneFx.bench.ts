import { PerspectiveCamera, Scene } from "three";
import { bench } from "../../../tests/tools/bench";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { countingRenderer, held } from "../../../tests/tools/countingRenderer";
import { plainFxFrame } from "../../../tests/tools/fxFrame";
import { buildWorldLayout } from "../../world/landscape/worldLayout";
import { routeEntryById } from "../../world/routes/catalog";
import { emptySnapshot } from "../riders/selfRider";
import { EffectsDirector } from "./effectsDirector";

const layout = buildWorldLayout(routeEntryById("domrunde")!);
const finish = { newBest: true, early: false, timeS: 3000, levelUp: true, badges: 1, points: 100 };

for (const quality of [0, 2] as const) {
  bench(`celebrations of a ride at quality ${quality}`, ({ count, time }) => {
    const renderer = countingRenderer();
    const scene = new Scene();
    const camera = new PerspectiveCamera(60, 16 / 9, 0.1, 2000);
    camera.layers.enableAll();
    const road = layout.route.pointAt(0);
    const director = new EffectsDirector({
      layout,
      scene,
      camera,
      quality,
      volume: 0,
      movesLess: false,
      onMoment() {},
      onKick() {},
      vibrate() {},
    });
    const self = { ...emptySnapshot(), speedMs: 10, lateralM: 4.8 };
    const leader = { ...emptySnapshot(), speedMs: 10, lateralM: 4.8 };
    const state = {
      ...plainFxFrame(
        new Map([
          ["self", self],
          ["bot0", leader],
        ]),
      ),
      dt: 1 / 60,
      draft: 0.5,
      volume: 0,
      wet: 0.6,
      snow: 0.35,
    };
    const frame = () => {
      state.time += state.dt;
      state.rideT += state.dt;
      self.distM += self.speedMs * state.dt;
      leader.distM = self.distM + 2;
      state.mainM = state.phase === "ride" ? self.distM : null;
      const { x, z, dirX, dirZ, alt } = layout.route.pointAt(self.distM - 5, road);
      camera.position.set(x, alt + 2, z);
      camera.lookAt(x + 10 * dirX, alt + 2, z + 10 * dirZ);
      director.frame(state);
    };
    const drawn = () => {
      renderer.info.reset();
      renderer.render(scene, camera);
      return renderer.info.render.calls;
    };
    const beforeArchM = director.marks[0].startM - 60;
    self.distM = beforeArchM;
    for (let i = 0; i < 60; i++) frame();
    // Name tags aren't part of this scene. In a ride, each of them is one more draw call.
    const usual = drawn();
    count("draw calls between moments, without names", usual, 10);
    self.lateralM = 0;
    for (let i = 0; i < 20_000; i++) frame();
    count("bytes per frame in dust, rain and snow", Math.round(bytesPerCall(frame)), 1500);
    time("a frame", frame);
    self.distM = beforeArchM;
    Object.assign(state, { phase: "finish", finish });
    let most = 0;
    for (let i = 0; i < 600; i++) {
      frame();
      if (i % 20 === 0) most = Math.max(most, drawn());
    }
    count("more draw calls at the finish", most - usual, quality === 0 ? 10 : 15);
    director.dispose();
    const left = held(renderer);
    count("left on the graphics card", left.geometries + left.textures, 0);
  });
}
