import type { Picture } from "../tests/tools/pictures";

/** Sizes of the page inside the window's frame on Windows: as it opens, and as small as it gets. */
const sizes = [
  { width: 1350, height: 761 },
  { width: 784, height: 461 },
];

export default [
  {
    name: "desktop-window",
    address: "/app/src/app/preview/?theme=dark&connected",
    sizes,
    languages: ["de"],
    show: (page) => page.locator(".dot.ok").nth(1).waitFor(),
  },
  {
    name: "desktop-sign-in",
    address: "/app/",
    sizes,
    languages: ["de"],
    show: (page) => page.getByLabel("E-Mail").waitFor(),
  },
] satisfies Picture[];
