/** How high the square's paving lies above the ground at its church door. */
export const pavingM = 0.12;
