import {
  Color,
  CustomToneMapping,
  type HSL,
  Mesh,
  MeshBasicMaterial,
  OrthographicCamera,
  PlaneGeometry,
  SRGBColorSpace,
  WebGLRenderer,
} from "three";
import { expect, it } from "vitest";
import type { WorldTime } from "../../../core/settings";
import type { ThemeId } from "../../records";
import { chooseConditions } from "../weather/conditions";
import { lightingFor } from "../weather/lightingFor";
import { colorGradeFor } from "./colorGrade";
import { shadowFill } from "./shadowFill";
import { installToneMapping, restoreToneMapping } from "./toneMapping";

const jerseys = { orange: 0xff5a2e, red: 0xc81e28, yellow: 0xf2c230, green: 0x2e9e6a };
const moonlight = new Color(0.07, 0.08, 0.11);

/** Shows a colour as the tone mapping of a world does, and gives hue, saturation and lightness. */
function picture(theme: ThemeId, time: WorldTime, snow: boolean): { seen: (light: Color) => HSL; dispose: () => void } {
  const lighting = lightingFor(theme, chooseConditions(theme, time, "sun"));
  installToneMapping(colorGradeFor(theme, lighting), shadowFill(lighting, { snow }));
  const renderer = new WebGLRenderer();
  Object.assign(renderer, { toneMapping: CustomToneMapping, toneMappingExposure: lighting.exposure });
  const plane = new Mesh(new PlaneGeometry(2, 2), new MeshBasicMaterial());
  const pixel = new Uint8Array(4);
  return {
    seen(light) {
      plane.material.color.copy(light);
      renderer.render(plane, new OrthographicCamera(-1, 1, 1, -1, -1, 1));
      const { RGBA, UNSIGNED_BYTE } = WebGL2RenderingContext;
      renderer.getContext().readPixels(0, 0, 1, 1, RGBA, UNSIGNED_BYTE, pixel);
      return hsl(new Color().setRGB(pixel[0] / 255, pixel[1] / 255, pixel[2] / 255, SRGBColorSpace));
    },
    dispose() {
      plane.geometry.dispose();
      plane.material.dispose();
      renderer.dispose();
      renderer.forceContextLoss();
      restoreToneMapping();
    },
  };
}

const hsl = (colour: Color): HSL => colour.getHSL({ h: 0, s: 0, l: 0 }, SRGBColorSpace);

it("leaves a jersey its colour by moonlight, while what is grey turns blue", () => {
  const { seen, dispose } = picture("lake", "night", false);
  for (const [name, colour] of Object.entries(jerseys)) {
    const { h, s, l } = seen(new Color(colour).multiply(moonlight));
    const turned = 360 * (h - hsl(new Color(colour)).h);
    expect(Math.abs(((turned + 540) % 360) - 180), `degrees by which ${name} turned`).toBeLessThan(8);
    expect(s, name).toBeGreaterThan(0.15);
    expect(l, name).toBeLessThan(0.4);
  }
  const grey = 360 * seen(new Color(0x808080).multiply(moonlight)).h;
  expect([grey > 200, grey < 240]).toEqual([true, true]);
  dispose();
});

it("shows a brown wall in the shade of snow as brown, and the snow as white", () => {
  const { seen, dispose } = picture("winter", "noon", true);
  const wall = seen(new Color(0x6b4a36).multiplyScalar(0.22));
  expect(wall.l).toBeGreaterThan(0.06);
  expect(wall.s).toBeGreaterThan(0.2);
  expect(seen(new Color(0.75, 0.75, 0.75)).l).toBeGreaterThan(0.8);
  dispose();
});
