import { programUrl } from "../../core/platform";

/** Address of a file of the worlds, such as "models/tn_fichte.glb". */
export function assetUrl(path: string): string {
  return new URL(programUrl(`assets/world/${path}`), document.baseURI).href;
}
