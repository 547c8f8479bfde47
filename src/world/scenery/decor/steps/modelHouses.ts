import type { Steps } from "../../../../core/steps";
import { hash3 } from "../../../space/random";
import { propModels } from "../../catalog/propModels";
import { themeCatalogProps } from "../../catalog/themeCatalogProps";
import { themeDecorKits } from "../../catalog/themeDecorKits";
import type { EggSink } from "../eggSink";
import { standHouse } from "../standHouse";
import { pickSeeded } from "../../placement/draws";
import { houseModel, plotScale } from "../../placement/houseModel";
import { routePlace } from "../../../routes/routePlace";
import type { SectionPlacer } from "../../placement/sectionPlacer";

const mailboxShare = 0.45;
const mailboxM = 6.6;

/** Houses that have a model, and mailboxes at the road for some homes, whether or not they have one. */
export function* placeModelHouses(placer: SectionPlacer, sink: Pick<EggSink, "still" | "group">): Steps {
  const {
    world,
    world: { def, theme, scenery },
    section: { i, villages },
    shelf,
  } = placer;
  const catalogBoxes = themeCatalogProps(theme.id).mailboxes;
  const own = themeDecorKits[theme.id].roadside.includes(propModels.mailbox) ? [propModels.mailbox] : [];
  const boxes = [...own, ...catalogBoxes].filter(({ name }) => shelf.has(name));
  const mailbox = own.length > 0 ? pickSeeded(boxes, i, 15, def.seed) : boxes.at(0);
  for (const village of villages) {
    for (const house of scenery.houses(village)) {
      const { x, z } = house;
      const model = houseModel(shelf, theme, house);
      const size = model && shelf.size(model);
      if (size)
        standHouse(placer, sink, model, x, z, placer.ground.faceRoad(x, z), plotScale(house, Math.max(size.x, size.z)));
      if (!mailbox || house.kind !== "house" || hash3(Math.round(x), Math.round(z), 17) >= mailboxShare) continue;
      const { d, lat } = routePlace(world, x, z) ?? { d: 0, lat: 1 };
      const atM = d + 3;
      const [boxX, boxZ] = placer.ground.side(atM, Math.sign(lat) * mailboxM);
      if (placer.isRoadsideFree(atM, boxX, boxZ, 0.4))
        placer.put(mailbox.name, boxX, boxZ, placer.ground.faceRoad(boxX, boxZ));
    }
    yield;
  }
}
