import { BackSide, Mesh, PerspectiveCamera, Scene, ShaderMaterial, SphereGeometry, SRGBColorSpace, TextureLoader } from "three";
import { photograph } from "../look/studio";
import { addTile, type Sheet } from "../look/tiles";
import { skies } from "./skies";

/** Each sky photo whole, with horizon and sun marked, and as a rider sees it on the dome. */
export const sheet: Sheet = async (files) => {
  for (const file of files.filter((name) => name.endsWith(".jpg"))) {
    const { sun } = skies[/([^/]+)_puresky/.exec(file)![1]];
    const map = await new TextureLoader().loadAsync(`/assets/${file}`);
    map.colorSpace = SRGBColorSpace;
    addTile(`${file}: the line is the horizon, the ring the sun`, marked(map.image as HTMLImageElement, sun));
    const scene = new Scene().add(new Mesh(new SphereGeometry(50, 48, 24), new ShaderMaterial({
      side: BackSide, uniforms: { tSky: { value: map }, toneMappingExposure: { value: 1 } }, vertexShader, fragmentShader,
    })));
    for (const [where, turn] of [["towards the sun", 0], ["beside it", 90], ["away from it", 180]] as const) {
      const camera = new PerspectiveCamera(55, 16 / 9, 0.1, 100);
      const azimuth = (sun.azimuth + turn) * Math.PI / 180;
      camera.lookAt(Math.sin(azimuth), 0.25, Math.cos(azimuth));
      addTile(where, photograph(scene, camera, 512, 288));
    }
  }
};

function marked(photo: HTMLImageElement, { elevation, azimuth }: { elevation: number; azimuth: number }): HTMLCanvasElement {
  const [width, height] = [1560, 425];
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const pen = canvas.getContext("2d")!;
  pen.drawImage(photo, 0, 0, width, height);
  pen.strokeStyle = "#f40";
  pen.setLineDash([2, 14]);
  pen.strokeRect(-1, 90 / 98 * height, width + 2, 0);
  pen.setLineDash([]);
  pen.beginPath();
  pen.arc(((90 - azimuth + 540) % 360) / 360 * width, (90 - elevation) / 98 * height, 14, 0, 2 * Math.PI);
  pen.stroke();
  return canvas;
}

const vertexShader = `
varying vec3 vTo;
void main() {
  vTo = position;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;

// What the program's dome does with the photo.
const fragmentShader = `
#include <common>
#include <tonemapping_pars_fragment>
uniform sampler2D tSky;
varying vec3 vTo;
void main() {
  vec3 to = normalize(vTo);
  float v = clamp(1.0 - (90.0 - degrees(asin(to.y))) / 98.0, 0.002, 0.998);
  vec3 light = textureLod(tSky, vec2(atan(to.z, to.x) / PI2 + 0.5, v), 0.0).rgb;
  light /= 1.0 - 0.7 * light;
  float up = smoothstep(0.03, 0.5, to.y);
  light = max(mix(vec3(luminance(light)), light, 1.0 + 0.55 * up), 0.0) * mix(1.0, 0.68, up) / 0.62;
  float grey = luminance(light);
  float beyond = max(grey - 1.1, 0.0);
  light *= (grey - beyond + beyond / (1.0 + 1.2 * beyond)) / max(grey, 0.0001);
  gl_FragColor = sRGBTransferOETF(vec4(ACESFilmicToneMapping(light), 1.0));
}`;
