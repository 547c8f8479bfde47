import { expect, it } from "vitest";
import { importFaults } from "./imports.mjs";

it.each([
  { file: "src/devices/ftms.ts", from: "../core/emitter", fault: undefined },
  {
    file: "src/core/hub.ts",
    from: "../devices/ftms",
    fault: /^src\/core\/hub.ts:2 imports src\/devices\/ftms: core may not know devices/,
  },
  { file: "src/devices/link.ts", from: "../account/client", fault: /may not know account/ },
  { file: "src/ride/hud/bar.ts", from: "../screens/rideView", fault: /ride may not know ride\/screens/ },
  { file: "src/ride/preview/hud.pictures.tsx", from: "../screens/rideView", fault: undefined },
  { file: "src/ride/preview/hud.pictures.tsx", from: "./land.pictures", fault: undefined },
  {
    file: "src/ride/screens/rideView.tsx",
    from: "../../games/screens/stage",
    fault: /ride\/screens may not know games\/screens/,
  },
  { file: "src/ride/screens/rideView.tsx", from: "../hud/bar", fault: undefined },
  {
    file: "src/world/terrain/tiles/tile.ts",
    from: "../../view/worldView",
    fault: /world\/terrain may not know world\/view/,
  },
  { file: "src/world/terrain/tiles/tile.bench.ts", from: "../../view/worldView", fault: undefined },
  { file: "src/world/terrain/tiles/tile.models.ts", from: "../../view/worldView", fault: undefined },
  { file: "src/world/records/rider.ts", from: "../quality/tiers", fault: /world\/records may not know world\/quality/ },
  { file: "src/world/records.ts", from: "./records/rider", fault: undefined },
  { file: "src/world/scenery/houses.ts", from: "./catalog/houses", fault: undefined },
  { file: "src/world/view/worldView.ts", from: "../fullWorld", fault: /may not know world\/fullWorld/ },
  { file: "src/world/road/signs.ts", from: "react", fault: /without this package/ },
  { file: "src/core/physics.ts", from: "three/addons/utils/BufferGeometryUtils.js", fault: /without this package/ },
  { file: "src/core/physics.ts", from: "node:fs", fault: /without this package/ },
  { file: "src/core/physics.test.ts", from: "node:fs", fault: undefined },
  { file: "src/core/physics.test.ts", from: "../../tests/tools/bytesPerCall", fault: undefined },
  { file: "src/core/physics.ts", from: "../../tests/tools/bytesPerCall", fault: /only tests/ },
  { file: "src/account/rules.ts", from: "../../server/main", fault: /beside src/ },
  { file: "server/account/rules.ts", from: "../../src/account/client/rules", fault: undefined },
  { file: "server/groups/socket.ts", from: "../../src/online/groups/protocol/messages", fault: undefined },
  { file: "server/account/rules.ts", from: "../../src/ui/popup", fault: /server\/ may import only/ },
])("$file may import $from: $fault", ({ file, from, fault }) => {
  for (const statement of [
    `import { a } from "${from}";`,
    `import type { a } from "${from}";`,
    `export * from "${from}";`,
    `void import("${from}");`,
  ]) {
    const faults = importFaults({ [file]: `// A remark: import x from "../app/root"\n${statement}` });
    expect(faults).toEqual(fault ? [expect.stringMatching(fault)] : []);
  }
});

it("finds a circle, also one of types, but not one that a lazy import opens", () => {
  const circle = {
    "src/core/a.ts": 'import { b } from "./b";',
    "src/core/b.ts": 'import "./c";',
    "src/core/c.ts": 'import type { A } from "./a";',
  };
  expect(importFaults(circle)).toEqual([
    expect.stringMatching(/circle[^]*a.ts\n\s+src\/core\/b.ts\n\s+src\/core\/c.ts\n\s+src\/core\/a.ts$/),
  ]);
  expect(importFaults({ ...circle, "src/core/c.ts": 'void import("./a");' })).toEqual([]);
});

it("finds two files that are one name on Windows and macOS", () => {
  expect(importFaults({ "src/core/Lake.tsx": "", "src/core/lake.ts": "", "src/core/lake.test.ts": "" })).toEqual([
    expect.stringMatching(/^src\/core\/Lake.tsx and src\/core\/lake.ts are/),
  ]);
});
