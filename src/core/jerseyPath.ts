/** SVG path of a jersey's outline, on a grid of 24 × 24. */
export const jerseyPath = "M8 3l-6 4 2.5 4.5L7 10.5V21h10V10.5l2.5 1L22 7l-6-4c-1 2-7 2-8 0z";
