import type { Steps } from "../../src/core/steps";
import type { SectionPiece } from "../../src/world/landscape/buildSite";
import type { ThemeId } from "../../src/world/records";
import type { ModelSite } from "../../src/world/view/preview/models/studio";

/** A single thing worth looking at. A file `*.models.ts` beside its code exports a list of these as its default. */
export interface Model {
  /** Lower case, words joined by dashes. The file of its picture is called "model-" and this name. */
  name: string;
  /** Levels of detail, the finest first. */
  levels?: readonly string[];
  /** Seconds at which something that moves is shown. */
  momentsS?: readonly number[];
  /** Theme of the world whose light and haze it is shown in. */
  theme?: ThemeId;
  /** Builds it on the origin with its front towards +z, anew for day and night. */
  build: (site: ModelSite, level: string) => SectionPiece | Promise<SectionPiece> | Steps<SectionPiece>;
}
