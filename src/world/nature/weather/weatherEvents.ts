/** What the weather tells whoever listens. Each listener gets the distance of a strike in metres: its thunder comes later. */
export const weatherEvents = {
  onLightning: new Set<(distanceM: number) => void>(),
};
