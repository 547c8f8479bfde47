import type { WorldLayout } from "../src/world/records";

export const profileHeight = 260;

const margin = { left: 60, right: 20, top: 50, bottom: 36 };
/** Upper limits of the grades in percent, from easy to hard, with their colours. */
const grades = [
  [2, "#7fb069"],
  [4, "#e0c84a"],
  [6, "#e8973a"],
  [8, "#d95a33"],
  [99, "#a3232d"],
] as const;

/** Altitudes over one lap, coloured by how steep they climb. */
export function drawProfile({ def, route }: Pick<WorldLayout, "def" | "route">, widthPx: number): string {
  const low = Math.floor(route.minAlt / 20) * 20 - 10;
  const high = Math.max(route.maxAlt, low + 100);
  const x = (distanceM: number) => margin.left + (distanceM / route.length) * (widthPx - margin.left - margin.right);
  const floor = profileHeight - margin.bottom;
  const y = (alt: number) => floor - ((alt - low) / (high - low)) * (floor - margin.top);

  const stepM = (route.length / (widthPx - margin.left - margin.right)) * 2;
  const bars: string[] = [];
  for (let at = 0; at < route.length; at += stepM) {
    const grade = Math.max(...[0.25, 0.5, 0.75].map((share) => route.gradeAt(at + share * stepM)));
    const colour = grades.find(([most]) => grade < most)?.[1];
    bars.push(
      `<rect x="${x(at).toFixed(1)}" y="${y(route.altAt(at)).toFixed(1)}" width="2.2" height="${(floor - y(route.altAt(at))).toFixed(1)}" fill="${colour}"/>`,
    );
  }
  const everyM = (high - low) / 4 > 100 ? 100 : (high - low) / 4 > 40 ? 50 : 20;
  const levels: string[] = [];
  for (let alt = Math.ceil(low / everyM) * everyM; alt <= high; alt += everyM) {
    levels.push(
      `<path d="M${margin.left} ${y(alt)}H${widthPx - margin.right}" stroke="#0002"/><text x="${margin.left - 6}" y="${y(alt) + 4}" text-anchor="end">${alt} m</text>`,
    );
  }
  const everyKm = route.length > 50_000 ? 10 : 5;
  const ways = Array.from({ length: Math.floor(route.length / 1000 / everyKm) + 1 }, (_, i) => i * everyKm).map(
    (km) => `<text x="${x(km * 1000)}" y="${floor + 28}" text-anchor="middle">${km} km</text>`,
  );
  const surfaces = (def.surfaces ?? []).map(
    ({ from, to, kind }) =>
      `<rect x="${x(from * route.length)}" y="${floor}" width="${x(to * route.length) - x(from * route.length)}" height="6" fill="${kind === "cobble" ? "#8e5a3c" : "#d8b273"}"/>`,
  );
  const villages = def.villages.map(
    ({ at }) =>
      `<circle cx="${x(at * route.length)}" cy="${y(route.altAt(at * route.length)) - 8}" r="4" fill="#c8452e"/>`,
  );
  const waters = [...def.lakes.map(({ at }) => at), ...def.rivers.map(({ cross }) => cross?.at ?? 0)].map(
    (at) => `<circle cx="${x(at * route.length)}" cy="${floor + 11}" r="4" fill="#2a7fb8"/>`,
  );
  return `<g font-size="12">${[...levels, ...bars, ...surfaces, ...ways, ...waters, ...villages].join("")}</g>`;
}
