import { personColorApplier, personColors } from "../../../src/world/scenery/people/personColors";
import { showVariants } from "../look/decor";
import type { Sheet } from "../look/tiles";

export const sheet: Sheet = (files) =>
  showVariants(files, (name) =>
    [1, 2, 3, 4, 5].map((variant) => {
      const colours = personColors(name, variant);
      // Some have bare arms or shins, as in summer.
      const bare = { ...(variant % 2 === 1 && { sleeves: colours.skin }), ...(variant > 3 && { shins: colours.skin }) };
      return { tint: personColorApplier({ ...colours, ...bare }) };
    }),
  );
