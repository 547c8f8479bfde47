import { Color, CustomToneMapping, Mesh, MeshBasicMaterial, OrthographicCamera, PlaneGeometry, SRGBColorSpace, WebGLRenderer } from "three";
import { expect, it } from "vitest";
import { chooseConditions } from "../weather/conditions";
import { lightingFor } from "../weather/lightingFor";
import { colorGradeFor } from "./colorGrade";
import { shadowFill } from "./shadowFill";
import { installToneMapping, restoreToneMapping } from "./toneMapping";

const jerseys = { orange: 0xFF5A2E, red: 0xC81E28, yellow: 0xF2C230, green: 0x2E9E6A };
const moonlight = new Color(0.07, 0.08, 0.11);

it("leaves a jersey its colour by moonlight, while what is grey turns blue", () => {
  const lighting = lightingFor("lake", chooseConditions("lake", "night", "sun"));
  installToneMapping(colorGradeFor("lake", lighting), shadowFill(lighting));
  const renderer = new WebGLRenderer();
  Object.assign(renderer, { toneMapping: CustomToneMapping, toneMappingExposure: lighting.exposure });
  const plane = new Mesh(new PlaneGeometry(2, 2), new MeshBasicMaterial());
  const pixel = new Uint8Array(4);
  const hsl = (colour: Color) => colour.getHSL({ h: 0, s: 0, l: 0 }, SRGBColorSpace);
  const seen = (colour: number) => {
    plane.material.color.set(colour).multiply(moonlight);
    renderer.render(plane, new OrthographicCamera(-1, 1, 1, -1, -1, 1));
    const { RGBA, UNSIGNED_BYTE } = WebGL2RenderingContext;
    renderer.getContext().readPixels(0, 0, 1, 1, RGBA, UNSIGNED_BYTE, pixel);
    return hsl(new Color().setRGB(pixel[0] / 255, pixel[1] / 255, pixel[2] / 255, SRGBColorSpace));
  };
  for (const [name, colour] of Object.entries(jerseys)) {
    const { h, s, l } = seen(colour);
    const turned = 360 * (h - hsl(new Color(colour)).h);
    expect(Math.abs((turned + 540) % 360 - 180), `degrees by which ${name} turned`).toBeLessThan(8);
    expect(s, name).toBeGreaterThan(0.15);
    expect(l, name).toBeLessThan(0.4);
  }
  const grey = 360 * seen(0x808080).h;
  expect([grey > 200, grey < 240]).toEqual([true, true]);
  plane.geometry.dispose();
  plane.material.dispose();
  renderer.dispose();
  renderer.forceContextLoss();
  restoreToneMapping();
});
