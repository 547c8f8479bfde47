import { PerspectiveCamera, Scene } from "three";
import { bench } from "../../../../tests/tools/bench";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { countingRenderer } from "../../../../tests/tools/countingRenderer";
import { themePresets } from "../../routes/themes";
import { SceneLight } from "../light/sceneLight";
import { createWeather } from "./createWeather";

bench("weather in a storm at night, and on a clear morning", ({ count, time }) => {
  const renderer = countingRenderer();
  const camera = new PerspectiveCamera();
  for (const [name, choice] of [
    ["storm", { time: "night", weather: "rain" }],
    ["clear", { time: "morning", weather: "sun" }],
  ] as const) {
    const scene = new Scene();
    const weather = createWeather(scene, { theme: themePresets.hills, baseY: 0, quality: 2, ...choice });
    weather.bindLighting(new SceneLight(renderer, scene, themePresets.hills));
    const frame = () => {
      camera.position.z += 0.15;
      weather.update(1 / 60, camera, 9, 0);
    };
    for (let i = 0; i < 3000; i++) frame();
    count(`${name}: bytes that a frame leaves`, bytesPerCall(frame), 550);
    time(`${name}: a frame`, frame);
    camera.updateMatrixWorld();
    renderer.info.reset();
    renderer.render(new Scene().add(weather.group) as Scene, camera);
    count(`${name}: draw calls in mirrors`, renderer.info.render.calls, 2);
    weather.dispose();
  }
});
