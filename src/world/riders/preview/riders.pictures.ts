import type { Picture } from "../../../../tests/tools/pictures";

export default ["around", "every", "cranks", "hands", "kits", "heads", "night", "bikes", "parts"].map(
  (sheet): Picture => ({
    name: `riders-${sheet}`,
    address: `/app/src/world/riders/preview/index.html?sheet=${sheet}`,
    sizes: [{ width: 1400, height: 860 }],
    languages: ["en"],
    show: (page) => page.waitForFunction(() => document.title === "ready", undefined, { timeout: 180_000 }),
  }),
);
