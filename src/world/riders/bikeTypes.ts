import type { BikeType } from "../../core/settings";

/** The bikes whose models can be loaded. The road bike needs none, it is built by the program itself. */
export async function availableBikeTypes(): Promise<readonly BikeType[]> {
  return ["road"];
}

/** Lines such as "Title von Author, CC-BY 4.0, https://… (resized)", for each bike and helmet made by others. */
export const bikeModelCredits: readonly string[] = [];
