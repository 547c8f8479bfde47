import type { Model } from "../../../../tests/tools/models";
import type { SectionPiece } from "../../landscape/buildSite";
import type { ThemeId, VillageHouse } from "../../records";
import { themePresets } from "../../routes/themes";
import { BuildingKit } from "./buildingKit";
import { houseDresses } from "./houseDress";
import { type BuiltThings, buildVillageBuildings } from "./buildVillageBuildings";

const {
  walls: [, , , wall],
  roofs: [roof],
} = themePresets.hills.village;
const plot: VillageHouse = {
  x: 0,
  y: 0,
  z: 0,
  rot: 0,
  w: 8,
  d: 9.5,
  h: 5.4,
  wall,
  roof,
  kind: "house",
  origin: "landscape",
  pick: 0,
};
const spot = { x: 0, y: 0, z: 0, rot: 0, scale: 1 };

const model = (name: string, things: Partial<BuiltThings>, region?: ThemeId): Model => ({
  name,
  *build(site) {
    const kit = new BuildingKit({ ...site, models: new Map() }, region && houseDresses[region]);
    kit.setGlow(site.lampGlow.value);
    const piece = yield* buildVillageBuildings(
      kit,
      { houses: [], windmills: [], boats: [], ...things },
      1,
      site.groundAt,
      () => 0,
    );
    const dispose = () => {
      piece!.dispose();
      kit.dispose();
    };
    return { ...piece!, dispose } satisfies SectionPiece;
  },
});

export default [
  model("house", { houses: [plot] }),
  ...(Object.keys(houseDresses) as ThemeId[]).map((region) => {
    const {
      walls: [wall],
      roofs: [roof],
    } = themePresets[region].village;
    return model(`house-${region}`, { houses: [{ ...plot, wall: wall | 1, roof }] }, region);
  }),
  // A street with houses of clay and of boards.
  model(
    "house-canyon-street",
    {
      houses: [11, 22, 33, 44].map((x, i) => ({
        ...plot,
        x,
        h: i === 3 ? 3.9 : 5.4,
        wall: themePresets.canyon.village.walls[i],
        roof: themePresets.canyon.village.roofs[0],
      })),
    },
    "canyon",
  ),
  model("house-school", { houses: [plot], schools: [plot] }, "hills"),
  model("house-barn", { houses: [{ ...plot, h: 5, kind: "barn" }] }),
  model("house-church", { houses: [{ ...plot, w: 9, d: 16, h: 7, kind: "church" }] }),
  model("turbine", { windmills: [spot] }),
  model("boat", { boats: [spot] }),
] satisfies Model[];
