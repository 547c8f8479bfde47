import type { Steps } from "../../../../core/steps";
import { hash3 } from "../../../space/random";
import { houseStand } from "../../buildings/houseStand";
import { propModels } from "../../catalog/propModels";
import { themeCatalogProps } from "../../catalog/themeCatalogProps";
import { themeDecorKits } from "../../catalog/themeDecorKits";
import type { EggSink } from "../eggSink";
import { plinth } from "../plinth";
import { pickSeeded } from "../../placement/draws";
import { houseModel, plotScale } from "../../placement/houseModel";
import type { SectionPlacer } from "../../placement/sectionPlacer";

const mailboxShare = 0.45;
const mailboxM = 6.6;

/** Houses that have a model, and mailboxes at the road for some of all houses. */
export function* placeModelHouses(placer: SectionPlacer, { still, group }: Pick<EggSink, "still" | "group">): Steps {
  const { world: { def, theme, scenery, field, route }, section: { i, villages }, shelf, groundAt } = placer;
  const catalogBoxes = themeCatalogProps(theme.id).mailboxes;
  const own = themeDecorKits[theme.id].roadside.includes(propModels.mailbox) ? [propModels.mailbox] : [];
  const boxes = [...own, ...catalogBoxes].filter(({ name }) => shelf.has(name));
  const mailbox = own.length > 0 ? pickSeeded(boxes, i, 15, def.seed) : boxes.at(0);
  for (const village of villages) {
    for (const house of scenery.houses(village)) {
      const { x, z } = house;
      const model = houseModel(shelf, theme, house);
      const size = model && shelf.size(model);
      const yaw = placer.faceRoad(x, z);
      if (size) {
        const scale = plotScale(house, Math.max(size.x, size.z));
        const stand = houseStand({ ...house, rot: yaw, w: size.x * scale - 1, d: size.z * scale - 1 }, groundAt, () => yaw);
        placer.put(model, x, z, yaw, scale, -0.15, stand.y);
        const below = plinth({ ...stand, y: stand.y - 0.1 }, x, z, size, scale, group.position);
        if (below) still.push(below);
      }
      if (!mailbox || house.kind !== "house" || hash3(Math.round(x), Math.round(z), 17) >= mailboxShare) continue;
      const nearest = Math.max(0, field.nearestIdx(x, z));
      const atM = nearest * route.ds + 3;
      const [boxX, boxZ] = placer.side(atM, field.sideOf(nearest, x, z) * mailboxM);
      if (placer.ok(boxX, boxZ, 0.4, 6.2)) placer.put(mailbox.name, boxX, boxZ, placer.faceRoad(boxX, boxZ));
    }
    yield;
  }
}
