import {
  Color,
  LinearSRGBColorSpace,
  Mesh,
  MeshStandardMaterial,
  OrthographicCamera,
  PerspectiveCamera,
  PlaneGeometry,
  RepeatWrapping,
  SRGBColorSpace,
  TextureLoader,
} from "three";
import { linearColour, luminance, srgbToLinear } from "../../../src/core/colour";
import { addTile, type Sheet } from "../look/tiles";
import { clear, daylight, passerBy, photograph } from "../look/studio";
import { photoKind } from "./files";
import { surfaces } from "./surfaces";

const repeats = 3;

/**
 * Shows each surface from above, three times three pictures with their normal map, and as somebody sees it who stands
 * on it.
 */
export const sheet: Sheet = async (files) => {
  for (const photo of files.filter((file) => !file.includes("_nor_gl"))) {
    const name = photoKind(photo).surface;
    const slopes = files.find((file) => file.includes(`/${name}_nor_gl`));
    const { metres, colours } = surfaces[name];
    const load = async (file: string, colours: string, times: number) => {
      const texture = await new TextureLoader().loadAsync(`/assets/${file}`);
      texture.colorSpace = colours;
      texture.wrapS = texture.wrapT = RepeatWrapping;
      texture.repeat.set(times, times);
      texture.anisotropy = 8;
      return texture;
    };
    const floor = async (times: number) => {
      const material = new MeshStandardMaterial({
        roughness: 0.95,
        color: shownColour(photo.includes("_diff"), colours[1]),
        map: await load(photo, SRGBColorSpace, times),
        normalMap: slopes ? await load(slopes, LinearSRGBColorSpace, times) : null,
      });
      const mesh = new Mesh(new PlaneGeometry(metres * times, metres * times).rotateX(-Math.PI / 2), material);
      mesh.position.y = 0.01;
      mesh.receiveShadow = true;
      return mesh;
    };
    const half = (metres * repeats) / 2;
    const above = new OrthographicCamera(-half, half, half, -half, 0.1, 10);
    above.position.y = 5;
    above.lookAt(0, 0, 0);
    const tiles = daylight(metres * 3, await floor(repeats));
    addTile(`${name}: ${repeats} × ${repeats} of ${metres} m`, photograph(tiles, above, 330, 330));

    const person = passerBy();
    person.position.set(1, 0, -4);
    const standing = new PerspectiveCamera(55, 440 / 330, 0.05, 500);
    standing.position.set(0, 1.6, 0);
    standing.lookAt(0, 0.7, -4);
    const meadow = daylight(12, await floor(40), person);
    addTile(name, photograph(meadow, standing, 440, 330));
    [tiles, meadow].forEach(clear);
  }
};

/**
 * Returns the colour that a photo is multiplied by. As in the program, the photo gives the structure only: brightness,
 * and mostly also the colour, come from elsewhere.
 */
function shownColour(hasColours: boolean, colour: number): Color {
  const shown = hasColours ? new Color().setScalar(luminance(linearColour(colour))) : new Color(colour);
  return shown.multiplyScalar(1 / srgbToLinear(0.47));
}
