import type { FitField, FitMessageDef, FitValue } from "./fitEncoder";

type Layout = Readonly<Record<string, readonly [number: number, type: FitField["type"], size?: number]>>;

/** A message whose values are given by name. */
export interface FitMessage<Name extends string> {
  def: FitMessageDef;
  list: (values: Readonly<Record<Name, FitValue>>) => FitValue[];
}

function message<L extends Layout>(local: number, global: number, layout: L): FitMessage<keyof L & string> {
  const names = Object.keys(layout) as (keyof L & string)[];
  const fields = names.map((name) => {
    const [number, type, size] = layout[name];
    return { number, type, size };
  });
  return { def: { local, global, fields }, list: (values) => names.map((name) => values[name]) };
}

// Names, numbers and order of the fields as the protocol's profile has them.

export const fileId = message(0, 0, {
  type: [0, "enum"],
  manufacturer: [1, "uint16"],
  product: [2, "uint16"],
  serialNumber: [3, "uint32z"],
  timeCreated: [4, "uint32"],
  productName: [8, "string", 16],
});

export const deviceInfo = message(1, 23, {
  timestamp: [253, "uint32"],
  deviceIndex: [0, "uint8"],
  manufacturer: [2, "uint16"],
  product: [4, "uint16"],
  softwareVersion: [5, "uint16"],
  productName: [27, "string", 16],
});

export const timerEvent = message(2, 21, {
  timestamp: [253, "uint32"],
  event: [0, "enum"],
  eventType: [1, "enum"],
  eventGroup: [4, "uint8"],
});

const recordLayout = {
  timestamp: [253, "uint32"],
  distance: [5, "uint32"],
  speed: [6, "uint16"],
  power: [7, "uint16"],
  cadence: [4, "uint8"],
  heartRate: [3, "uint8"],
  altitude: [2, "uint16"],
} as const satisfies Layout;

export const recordHere = message(3, 20, { ...recordLayout, positionLat: [0, "sint32"], positionLong: [1, "sint32"] });
/** Record without a position. Takes the same values as `recordHere` and leaves out where the rider was. */
export const recordNowhere: typeof recordHere = message(3, 20, recordLayout);

export const lap = message(4, 19, {
  timestamp: [253, "uint32"],
  messageIndex: [254, "uint16"],
  event: [0, "enum"],
  eventType: [1, "enum"],
  startTime: [2, "uint32"],
  totalElapsedTime: [7, "uint32"],
  totalTimerTime: [8, "uint32"],
  totalDistance: [9, "uint32"],
  totalCalories: [11, "uint16"],
  avgSpeed: [13, "uint16"],
  maxSpeed: [14, "uint16"],
  avgHeartRate: [15, "uint8"],
  maxHeartRate: [16, "uint8"],
  avgCadence: [17, "uint8"],
  maxCadence: [18, "uint8"],
  avgPower: [19, "uint16"],
  maxPower: [20, "uint16"],
  totalAscent: [21, "uint16"],
  lapTrigger: [24, "enum"],
  sport: [25, "enum"],
  subSport: [39, "enum"],
});

export const session = message(5, 18, {
  timestamp: [253, "uint32"],
  messageIndex: [254, "uint16"],
  event: [0, "enum"],
  eventType: [1, "enum"],
  startTime: [2, "uint32"],
  sport: [5, "enum"],
  subSport: [6, "enum"],
  totalElapsedTime: [7, "uint32"],
  totalTimerTime: [8, "uint32"],
  totalDistance: [9, "uint32"],
  totalCalories: [11, "uint16"],
  avgSpeed: [14, "uint16"],
  maxSpeed: [15, "uint16"],
  avgHeartRate: [16, "uint8"],
  maxHeartRate: [17, "uint8"],
  avgCadence: [18, "uint8"],
  maxCadence: [19, "uint8"],
  avgPower: [20, "uint16"],
  maxPower: [21, "uint16"],
  totalAscent: [22, "uint16"],
  firstLapIndex: [25, "uint16"],
  numLaps: [26, "uint16"],
  normalizedPower: [34, "uint16"],
  trainingStressScore: [35, "uint16"],
  intensityFactor: [36, "uint16"],
  thresholdPower: [45, "uint16"],
});

export const activity = message(6, 34, {
  timestamp: [253, "uint32"],
  totalTimerTime: [0, "uint32"],
  numSessions: [1, "uint16"],
  type: [2, "enum"],
  event: [3, "enum"],
  eventType: [4, "enum"],
  localTimestamp: [5, "uint32"],
});
