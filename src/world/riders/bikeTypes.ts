import type { BikeType } from "../../core/settings";
import { assetUrl } from "../files/assetUrl";
import { bikeModels } from "./bikeCatalog";

/** The bikes whose models can be loaded. The road bike needs none, it is built by the program itself. */
export async function findBikeTypes(ask: (url: string) => Promise<Response> = fetch): Promise<readonly BikeType[]> {
  const types: BikeType[] = ["road"];
  for (const [type, { file }] of Object.entries(bikeModels)) {
    try {
      const { ok, headers, body } = await ask(assetUrl(`${file}.glb`));
      // Some servers answer with the program's own page for what is missing.
      if (ok && !headers.get("content-type")?.includes("text/html")) types.push(type as BikeType);
      await body?.cancel();
    } catch {
      // Without an answer, the bike counts as missing.
    }
  }
  return types;
}

let found: Promise<readonly BikeType[]> | undefined;

/** Types of bike that can be ridden. Files are asked for once, for as long as the program runs. */
export const availableBikeTypes = (): Promise<readonly BikeType[]> => (found ??= findBikeTypes());

/** Lines such as "Title von Author, CC-BY 4.0, https://… (resized)", for each bike and helmet made by others. */
export const bikeModelCredits: readonly string[] = [];
