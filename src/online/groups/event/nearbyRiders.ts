export interface NearbyRider {
  id: string;
  name: string;
  self: boolean;
  /** Whether this is a real person and no computer rider. */
  person: boolean;
  /** Seconds to the rider on this device, positive ahead. */
  gapS: number;
  powerW: number;
  wkg: number | null;
}

interface Self {
  name: string;
  powerW: number;
  massKg: number;
  speedMs: number;
}
export interface OtherRider {
  id: string;
  name: string;
  gapM: number;
  powerW: number;
  massKg?: number;
  person?: boolean;
}

const slowestMs = 4;
/** Speed in m/s with which a distance between riders is turned into seconds. */
export const gapSpeed = (speedMs: number): number => Math.max(slowestMs, speedMs);

/** The nearest riders, from the one farthest ahead to the one farthest behind, with the rider between them. */
export function nearbyRiders(self: Self, others: readonly OtherRider[], each = 3, rangeM = 3000): NearbyRider[] {
  const speedMs = gapSpeed(self.speedMs);
  const near = others
    .filter(({ gapM }) => Math.abs(gapM) <= rangeM)
    .toSorted((a, b) => Math.abs(a.gapM) - Math.abs(b.gapM));
  const ahead = near.filter(({ gapM }) => gapM >= 0);
  const behind = near.filter(({ gapM }) => gapM < 0);
  const aheadCount = Math.min(ahead.length, Math.max(each, 2 * each - behind.length));
  const line = ({ id, name, gapM, powerW, massKg = 0, person = false }: OtherRider): NearbyRider => ({
    id,
    name,
    self: false,
    person,
    gapS: gapM / speedMs,
    powerW,
    wkg: massKg > 0 ? powerW / massKg : null,
  });
  return [
    ...ahead.slice(0, aheadCount).reverse().map(line),
    {
      id: "self",
      name: self.name,
      self: true,
      person: true,
      gapS: 0,
      powerW: self.powerW,
      wkg: self.massKg > 0 ? self.powerW / self.massKg : null,
    },
    ...behind.slice(0, 2 * each - aheadCount).map(line),
  ];
}
