/**
 * Lets others listen to the weather. Listeners of `onLightning` get the distance of a strike in metres: its thunder
 * comes later.
 */
export const weatherEvents = {
  onLightning: new Set<(distanceM: number) => void>(),
};
