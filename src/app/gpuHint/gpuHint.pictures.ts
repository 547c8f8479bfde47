import type { Page } from "playwright";
import type { Picture } from "../../../tests/tools/pictures";

/** A laptop with Windows whose browser draws with the weaker chip. */
const onLaptop = (page: Page) =>
  page.addInitScript(() => {
    Object.defineProperty(navigator, "userAgent", {
      value: "Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/138.0.0.0 Safari/537.36",
    });
    for (const { prototype } of [WebGLRenderingContext, WebGL2RenderingContext]) {
      // oxlint-disable-next-line typescript/unbound-method -- called on its own context below
      const real = prototype.getParameter;
      prototype.getParameter = function getParameter(name: number): unknown {
        return name === 0x9246
          ? "ANGLE (Intel, Intel(R) Iris(R) Xe Graphics (0x00009A49) Direct3D11 vs_5_0 ps_5_0, D3D11)"
          : real.call(this, name);
      };
    }
  });

const pages = [
  { screen: "home", theme: "dark" },
  { screen: "settings", theme: "light" },
];

export default pages.flatMap(({ screen, theme }): Picture[] => {
  const address = `/app/src/app/preview/?screen=${screen}&theme=${theme}`;
  return [
    {
      name: `gpu-hint-${screen}`,
      address,
      prepare: onLaptop,
      show: (page) => page.getByRole("button", { name: /^(Anleitung|Guide)$/ }).scrollIntoViewIfNeeded(),
    },
    {
      name: `gpu-guide-${screen}`,
      address,
      prepare: onLaptop,
      show: (page) => page.getByRole("button", { name: /^(Anleitung|Guide)$/ }).click(),
    },
  ];
});
