import { CustomToneMapping, ImageLoader, PerspectiveCamera, Scene } from "three";
import { colorGradeFor } from "../../../src/world/nature/air/colorGrade";
import { installToneMapping } from "../../../src/world/nature/air/toneMapping";
import { loadSkyPhoto } from "../../../src/world/nature/sky/skyPhoto";
import { themePresets } from "../../../src/world/routes/themes";
import { photograph, ride } from "../look/studio";
import { addTile, type Sheet } from "../look/tiles";
import { skies } from "./skies";

/** Each sky photo whole, with horizon and sun marked, and as riders see it. */
export const sheet: Sheet = async (files) => {
  for (const file of files.filter((name) => name.endsWith(".jpg"))) {
    const [, name, size] = /([^/]+_puresky)_(.k)/.exec(file)!;
    const { sun } = skies[name.replace("_puresky", "")];
    addTile(
      `${file}: the line is the horizon, the ring the sun`,
      marked(await new ImageLoader().loadAsync(`/assets/${file}`), sun),
    );

    const hdri = `${name}_1k.hdr`;
    const theme = Object.values(themePresets).find(({ atmosphere }) => atmosphere.hdri === hdri)!;
    const dome = await loadSkyPhoto(hdri, size === "4k", 1);
    if (!dome) continue;
    installToneMapping(colorGradeFor(theme.id));
    const scene = new Scene().add(dome.mesh);
    for (const [where, turn] of [
      ["towards the sun", 0],
      ["beside it", 90],
      ["away from it", 180],
    ] as const) {
      const camera = new PerspectiveCamera(ride.fovDegrees, 16 / 9, 1, 10_000);
      const azimuth = ((sun.azimuth + turn) * Math.PI) / 180;
      camera.lookAt(Math.sin(azimuth), 0.25, Math.cos(azimuth));
      addTile(`${theme.id}, ${where}`, photograph(scene, camera, 512, 288, CustomToneMapping));
    }
    dome.dispose();
  }
};

function marked(
  photo: HTMLImageElement,
  { elevation, azimuth }: { elevation: number; azimuth: number },
): HTMLCanvasElement {
  const [width, height] = [1560, 425];
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const pen = canvas.getContext("2d")!;
  pen.drawImage(photo, 0, 0, width, height);
  pen.strokeStyle = "#f40";
  pen.setLineDash([2, 14]);
  pen.strokeRect(-1, (90 / 98) * height, width + 2, 0);
  pen.setLineDash([]);
  pen.beginPath();
  pen.arc((((90 - azimuth + 540) % 360) / 360) * width, ((90 - elevation) / 98) * height, 14, 0, 2 * Math.PI);
  pen.stroke();
  return canvas;
}
