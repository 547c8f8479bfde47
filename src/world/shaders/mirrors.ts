/** What lies on this layer alone is left out of mirrors: the rider's camera sees it, a mirror's doesn't. */
export const unmirroredLayer = 1;
