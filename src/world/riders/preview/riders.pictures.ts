import type { Picture } from "../../../../tests/tools/pictures";

export default ["around", "cranks", "hands", "looks", "close", "night", "bikes", "parts"].map((sheet): Picture => ({
  name: `riders-${sheet}`,
  address: `/app/src/world/riders/preview/index.html?sheet=${sheet}`,
  sizes: [{ width: 1680, height: 1050 }],
  languages: ["en"],
  show: (page) => page.waitForFunction(() => document.title === "ready", undefined, { timeout: 60_000 }),
}));
