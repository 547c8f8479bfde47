import { mixHex } from "../../../kit/palette";
import { racerColours, type RacerColours } from "../../racerLooks";

/** What somebody wears, with the sun to their right. */
export interface RacerLook extends RacerColours {
  lit: string;
  shade: string;
  shorts: string;
  /** Colour of the helmet's shaded side, by day and at night. */
  helmetShade: readonly [day: string, night: string];
}

const ink = "#161a21";

export const racerLooks: readonly RacerLook[] = racerColours.map((colours) => ({
  ...colours,
  shorts: ink,
  lit: mixHex(colours.jersey, "#ffe6b8", 0.34),
  shade: mixHex(colours.jersey, ink, 0.4),
  helmetShade: [mixHex(colours.helmet, ink, 0.3), mixHex(colours.helmet, ink, 0.45)],
}));
