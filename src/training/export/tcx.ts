import { clamp, finiteOr, roundTo } from "../../core/numbers";
import type { RideRecord } from "../records";
import { ridePositions } from "./ridePositions";
import { filePulse, rideTrack } from "./rideTrack";

export const tcxMimeType = "application/vnd.garmin.tcx+xml";

const schemas = "http://www.garmin.com/xmlschemas";
const centre = `${schemas}/TrainingCenterDatabase/v2`;
const root = `TrainingCenterDatabase xmlns="${centre}" xmlns:ns3="${schemas}/ActivityExtension/v2"`
  + ` xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance" xsi:schemaLocation="${centre} ${schemas}/TrainingCenterDatabasev2.xsd"`;

/** To the whole second, cut off. */
const tcxTime = (timeMs: number) => `${new Date(timeMs).toISOString().slice(0, 19)}Z`;
const decimals = (value: number, digits: 1 | 2) => roundTo(value, 10 ** -digits).toFixed(digits);
const element = (name: string, content: string | number) => `<${name}>${content}</${name.split(" ")[0]}>`;
const valueOf = (name: string, value: number | null) => value === null ? [] : [element(name, element("Value", roundTo(value)))];
/** An element over several lines. */
const block = (name: string, lines: readonly string[]) => [`<${name}>`, ...lines.map((line) => `  ${line}`), `</${name.split(" ")[0]}>`];

export interface TcxOptions {
  notes?: string;
  /** Of the program: two numbers with a point between them. */
  version?: string;
}

/** The ride for programs that don't read FIT files. The order of the elements is the published one. */
export function writeTcx(ride: RideRecord, { notes = "", version = "1.0" }: TcxOptions = {}): string {
  const { samples, startedAt } = ride;
  const track = rideTrack(ride);
  const positions = ridePositions(ride);
  const [major, minor] = version.split(".").map((part) => finiteOr(Number(part), 0));
  const start = tcxTime(startedAt);

  const points = samples.flatMap(({ altM, heartRateBpm, cadenceRpm, speedMs }, i) => {
    const place = positions?.[i];
    return block("Trackpoint", [
      element("Time", tcxTime(startedAt + track.secondsS[i] * 1000)),
      ...place ? [element("Position", element("LatitudeDegrees", place.lat.toFixed(7)) + element("LongitudeDegrees", place.lon.toFixed(7)))] : [],
      ...Number.isFinite(altM) ? [element("AltitudeMeters", decimals(altM, 1))] : [],
      element("DistanceMeters", decimals(track.distancesM[i], 1)),
      ...valueOf("HeartRateBpm", filePulse(heartRateBpm)),
      element("Cadence", clamp(roundTo(finiteOr(cadenceRpm, 0)), 0, 254)),
      element("Extensions", element("ns3:TPX", element("ns3:Speed", decimals(Math.max(0, finiteOr(speedMs, 0)), 2)) + element("ns3:Watts", track.watts[i]))),
    ]);
  });

  const lap = block(`Lap StartTime="${start}"`, [
    element("TotalTimeSeconds", samples.length),
    element("DistanceMeters", decimals(track.distanceM, 1)),
    element("MaximumSpeed", decimals(track.maxSpeedMs, 2)),
    element("Calories", Math.min(65_535, roundTo(track.workJ / 1000))),
    ...valueOf("AverageHeartRateBpm", track.avgHr),
    ...valueOf("MaximumHeartRateBpm", track.maxHr),
    element("Intensity", "Active"),
    ...track.avgCadence === null ? [] : [element("Cadence", roundTo(track.avgCadence))],
    element("TriggerMethod", "Manual"),
    ...block("Track", points),
    ...block("Extensions", [element("ns3:LX", element("ns3:AvgSpeed", decimals(track.avgSpeedMs, 2))
      + element("ns3:AvgWatts", roundTo(track.avgPowerW ?? 0)) + element("ns3:MaxWatts", track.maxPowerW ?? 0))]),
  ]);

  return `${['<?xml version="1.0" encoding="UTF-8"?>', ...block(root, block("Activities", block('Activity Sport="Biking"', [
    element("Id", start),
    ...lap,
    ...notes ? [element("Notes", xmlEscape(notes))] : [],
    ...block('Creator xsi:type="Device_t"', [
      element("Name", "Tarnwell"),
      element("UnitId", 0),
      element("ProductID", 0),
      element("Version", element("VersionMajor", major) + element("VersionMinor", minor ?? 0) + element("BuildMajor", 0) + element("BuildMinor", 0)),
    ]),
  ])))].join("\n")}\n`;
}

const entities: Readonly<Record<string, string>> = { "<": "&lt;", ">": "&gt;", "&": "&amp;", '"': "&quot;", "'": "&apos;" };

/** Without the characters that no XML file may hold, however they are written. */
export function xmlEscape(text: string): string {
  return text.replace(/[^\t\n\r\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu, "").replace(/[<>&"']/g, (character) => entities[character]);
}
