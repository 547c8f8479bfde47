/**
 * Forms of a plant: "full" for the catalog's trees near by, "plain" for common trees near by, "low" for the distance.
 */
export type Detail = "full" | "plain" | "low";

export const detailOf = (isLow: boolean): Detail => (isLow ? "low" : "full");
