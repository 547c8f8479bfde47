import type { Steps } from "../../../core/steps";
import type { BuildSite, SectionBuilder } from "../../landscape/buildSite";
import { buildDecorSection } from "./buildDecorSection";
import { DecorKit } from "./decorKit";

/** What stands beside a road in the country: from lamps and houses to herds and spectators. */
// eslint-disable-next-line require-yield -- shapes are made when they are first needed
export function* createDecor(site: BuildSite): Steps<SectionBuilder> {
  const { layout, groundAt } = site;
  const kit = new DecorKit(site);
  return { group: kit.samples(), section: (section) => buildDecorSection(layout, section, kit, groundAt), dispose: () => kit.dispose() };
}
