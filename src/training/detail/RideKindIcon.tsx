import type { RideKind } from "../records";
import "./detail.css";

/** SVG paths on a grid of 24 × 24. */
const drawings: Readonly<Record<RideKind, string>> = {
  world: "M3 6.5L9 4l6 2.5L21 4v13.5L15 20l-6-2.5L3 20zM9 4v13.5M15 6.5V20",
  workout: "M5 20v-6M9.7 20V8M14.3 20V4M19 20v-9",
  free: "M2.5 18.5l5.5-9 4 5 4.5-8 5 12",
  game: "M7.5 7h9a5 5 0 0 1 4.9 6l-.8 3.6a2.4 2.4 0 0 1-4.2 1L14.5 15h-5l-1.9 2.600a2.4 2.4 0 0 1-4.2-1L2.6 13A5 5 0 0 1 7.5 7zM8.5 9.300v3.400M6.8 11h3.400M14.8 12.200v.01M17.2 9.900v.01",
};

export const RideKindIcon = ({ kind }: { kind: RideKind }) => (
  <svg className={`ride-kind ${kind}`} viewBox="0 0 24 24" aria-hidden="true">
    <path d={drawings[kind]} />
  </svg>
);
