import type { GlyphName } from "./momentLook";

/** Outlines on a grid of 24 by 24. */
const ways: Readonly<Record<GlyphName, string>> = {
  bolt: "M13.5 2.5L5 13.5h6l-1 8 9-11.5h-6.2z",
  peak: "M2.5 19.5L9.5 6l4 7.5 2.5-4 5.5 10z",
  watch: "M12 6.5a7.5 7.5 0 1 0 0 15 7.5 7.5 0 0 0 0-15zM12 14V10M9.5 2.5h5M18.5 6.5l1.5-1.5",
  bell: "M6 16.5V11a6 6 0 0 1 12 0v5.5l1.5 1.5h-15zM10 21h4M12 3v2",
  ghost: "M5.5 21V10.5a6.5 6.5 0 0 1 13 0V21l-3.25-2.5L12 21l-3.25-2.5zM9.7 11v.01M14.3 11v.01",
  spark:
    "M10 4c.8 5.2 2.3 6.7 7.5 7.5-5.2.8-6.7 2.3-7.5 7.5-.8-5.2-2.3-6.7-7.5-7.5C7.7 10.7 9.2 9.2 10 4zM19 3v4M17 5h4",
  fork: "M12 21.5v-6c0-4-6-4-6-9.5M12 15.5c0-4 6-4 6-9.5M3 8.5L6 5l3 3.5M15 8.5L18 5l3 3.5",
  wind: "M3 9h11a3 3 0 1 0-3-3M3 13.5h15.5a2.8 2.8 0 1 1-2.8 2.8M3 18h7.5",
  pass: "M5 5l7 7-7 7M12.5 5l7 7-7 7",
  ring: "M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16z",
  levelUp: "M12 2.5l8 3v6c0 5-3.5 8.3-8 10-4.5-1.7-8-5-8-10v-6zM12 16V8.5M8.7 11.5L12 8.2l3.3 3.3",
  medal:
    "M8.5 9.5L5.5 2.5M15.5 9.5l3-7M12 8.5a6.5 6.5 0 1 0 0 13 6.5 6.5 0 0 0 0-13zM12 12.2l1 1.9 2.1.3-1.5 1.5.3 2.1-1.9-1-1.9 1 .3-2.1-1.5-1.5 2.1-.3z",
  check: "M4.5 12.5l5 5L19.5 7",
};

export const MomentGlyph = ({ name }: { name: GlyphName }) => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path d={ways[name]} />
  </svg>
);
