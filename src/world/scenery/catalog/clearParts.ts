/** Models with parts that one sees through, by the name of their material. */
export const clearPartRules: Readonly<Record<string, { part: RegExp; kind: "glass" | "foil" }>> = {
  fa_greenhouse: { part: /glas/i, kind: "glass" },
  fa_polytunnel: { part: /folie/i, kind: "foil" },
  pr_bus_stop: { part: /glas/i, kind: "glass" },
};
