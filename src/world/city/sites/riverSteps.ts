/** Where wide steps lead down to the river, as a stretch of the route and its side. */
export const riverSteps = { side: -1, from: 8480, to: 8690 } as const;
