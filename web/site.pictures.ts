import type { Picture } from "../tests/tools/pictures";

const sizes = [
  [390, 844],
  [1366, 768],
  [2560, 1440],
].map(([width, height]) => ({ width, height }));
/** Windows in which all of a long page is seen at once. */
const tall = [
  [390, 9000],
  [1366, 9200],
  [2560, 15_000],
].map(([width, height]) => ({ width, height }));
const page = (name: string, address: string, language: "de" | "en", more: Partial<Picture> = {}): Picture => ({
  name,
  address,
  sizes,
  languages: [language],
  ...more,
});

export default [
  page("site", "/", "de"),
  page("site-english", "/en/", "en"),
  // The first screen is as tall as the window, and would fill the whole picture.
  ...(["de", "en"] as const).map((language) =>
    page("site-whole", language === "de" ? "/" : "/en/", language, {
      sizes: tall,
      show: (shown) => shown.addStyleTag({ content: ".hero { min-height: 48rem }" }),
    }),
  ),
  page("site-register", "/", "de", { show: (shown) => shown.locator(".hero [data-konto]").click() }),
  page("site-privacy", "/datenschutz", "de", {
    sizes: [
      { width: 390, height: 844 },
      { width: 1366, height: 3000 },
    ],
  }),
  page("site-legal-notice", "/impressum", "de"),
] satisfies Picture[];
