import { formatNumber } from "../../../i18n/format";
import { translate, translateAs } from "../../../i18n/translate";
import type { CourseMark } from "../../records";

/** What an arch says, and in which colours. */
export interface ArchLook {
  title: string;
  /** A second line below the title; may be empty. */
  sub: string;
  /** Colours of the background and the letters, as canvases take them. */
  bg: string;
  ink: string;
  /** Colour of posts and frame, 0xRRGGBB. */
  accent: number;
}

const colours = {
  sprint: { bg: "#18a86b", ink: "#ffffff", accent: 0x18a86b },
  kom: { bg: "#c2304f", ink: "#ffffff", accent: 0xc2304f },
} as const;

export function archLook({ kind, startM, endM, gradePct }: CourseMark, isEnd: boolean): ArchLook {
  const lengthM = endM - startM;
  if (kind === "sprint") {
    return {
      ...colours.sprint,
      ...(isEnd
        ? { title: translate("Sprintwertung"), sub: "" }
        : { title: "Sprint", sub: `${formatNumber(lengthM)} m` }),
    };
  }
  return {
    ...colours.kom,
    ...(isEnd
      ? { title: translate("Bergwertung"), sub: "" }
      : {
          title: translateAs("Anstieg", "climb"),
          sub: `${formatNumber(lengthM / 1000, 1)} km · ${formatNumber(gradePct, 1)} %`,
        }),
  };
}
