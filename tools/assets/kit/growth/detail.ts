/** How closely a plant is looked at: the near form of the catalog's trees, that of the common ones, or what stands in the distance. */
export type Detail = "full" | "plain" | "low";

export const detailOf = (isLow: boolean): Detail => (isLow ? "low" : "full");
