import { personColorApplier, personColors } from "../../../src/world/scenery/people/personColors";
import { showVariants } from "../look/decor";
import type { Sheet } from "../look/tiles";

export const sheet: Sheet = (files) => showVariants(files, (name) => [1, 2, 3, 4, 5].map((variant) => ({ tint: personColorApplier(personColors(name, variant)) })));
