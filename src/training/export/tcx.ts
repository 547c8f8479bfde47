import { clamp, finiteOr, roundTo } from "../../core/numbers";
import type { RideRecord, RideSample } from "../records";
import { ridePositions } from "./ridePositions";
import { filePulse, rideTrack } from "./rideTrack";

export const tcxMimeType = "application/vnd.garmin.tcx+xml";

const schemas = "http://www.garmin.com/xmlschemas";
const centre = `${schemas}/TrainingCenterDatabase/v2`;
const namespaces =
  ` xmlns="${centre}" xmlns:ns3="${schemas}/ActivityExtension/v2"` +
  ` xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance" xsi:schemaLocation="${centre} ${schemas}/TrainingCenterDatabasev2.xsd"`;

/** Formats a time, cut to the whole second. */
const tcxTime = (timeMs: number) => `${new Date(timeMs).toISOString().slice(0, 19)}Z`;
const decimals = (value: number, digits: 1 | 2) => roundTo(value, 10 ** -digits).toFixed(digits);
const element = (name: string, content: string | number) => `<${name}>${content}</${name}>`;

/**
 * Puts the file together line by line. Each line is written only once, at its final indent, since a ride has a point
 * for each second.
 */
class Lines {
  text = "";
  #indent = "";

  /** An element on one line. */
  add(name: string, content: string | number): void {
    this.text += `${this.#indent}<${name}>${content}</${name}>\n`;
  }

  /** An element with a value inside; nothing when it wasn't measured. */
  addValue(name: string, value: number | null): void {
    if (value !== null) this.add(name, element("Value", roundTo(value)));
  }

  /** An element around those that `fill` adds. */
  block(name: string, fill: () => void, attributes = ""): void {
    const outer = this.#indent;
    this.text += `${outer}<${name}${attributes}>\n`;
    this.#indent = `${outer}  `;
    fill();
    this.#indent = outer;
    this.text += `${outer}</${name}>\n`;
  }
}

export interface TcxOptions {
  notes?: string;
  /** Version of the program: two numbers with a point between them. */
  version?: string;
}

/** The ride for programs that don't read FIT files. The order of the elements is the published one. */
export function writeTcx(ride: RideRecord, { notes = "", version = "1.0" }: TcxOptions = {}): string {
  const { samples, startedAt } = ride;
  const track = rideTrack(ride);
  const positions = ridePositions(ride);
  const [major, minor] = version.split(".").map((part) => finiteOr(Number(part), 0));
  const start = tcxTime(startedAt);
  const file = new Lines();

  const addPoint = ({ altM, heartRateBpm, cadenceRpm, speedMs }: RideSample, i: number) =>
    file.block("Trackpoint", () => {
      const place = positions?.[i];
      file.add("Time", tcxTime(startedAt + track.secondsS[i] * 1000));
      if (place)
        file.add(
          "Position",
          element("LatitudeDegrees", place.lat.toFixed(7)) + element("LongitudeDegrees", place.lon.toFixed(7)),
        );
      if (Number.isFinite(altM)) file.add("AltitudeMeters", decimals(altM, 1));
      file.add("DistanceMeters", decimals(track.distancesM[i], 1));
      file.addValue("HeartRateBpm", filePulse(heartRateBpm));
      file.add("Cadence", clamp(roundTo(finiteOr(cadenceRpm, 0)), 0, 254));
      file.add(
        "Extensions",
        element(
          "ns3:TPX",
          element("ns3:Speed", decimals(Math.max(0, finiteOr(speedMs, 0)), 2)) + element("ns3:Watts", track.watts[i]),
        ),
      );
    });

  const addLap = () =>
    file.block(
      "Lap",
      () => {
        file.add("TotalTimeSeconds", samples.length);
        file.add("DistanceMeters", decimals(track.distanceM, 1));
        file.add("MaximumSpeed", decimals(track.maxSpeedMs, 2));
        file.add("Calories", Math.min(65_535, roundTo(track.workJ / 1000)));
        file.addValue("AverageHeartRateBpm", track.avgHr);
        file.addValue("MaximumHeartRateBpm", track.maxHr);
        file.add("Intensity", "Active");
        if (track.avgCadence !== null) file.add("Cadence", roundTo(track.avgCadence));
        file.add("TriggerMethod", "Manual");
        file.block("Track", () => samples.forEach(addPoint));
        file.block("Extensions", () =>
          file.add(
            "ns3:LX",
            element("ns3:AvgSpeed", decimals(track.avgSpeedMs, 2)) +
              element("ns3:AvgWatts", roundTo(track.avgPowerW ?? 0)) +
              element("ns3:MaxWatts", track.maxPowerW ?? 0),
          ),
        );
      },
      ` StartTime="${start}"`,
    );

  file.block(
    "TrainingCenterDatabase",
    () =>
      file.block("Activities", () =>
        file.block(
          "Activity",
          () => {
            file.add("Id", start);
            addLap();
            if (notes) file.add("Notes", xmlEscape(notes));
            file.block(
              "Creator",
              () => {
                file.add("Name", "Tarnwell");
                file.add("UnitId", 0);
                file.add("ProductID", 0);
                file.add(
                  "Version",
                  element("VersionMajor", major) +
                    element("VersionMinor", minor ?? 0) +
                    element("BuildMajor", 0) +
                    element("BuildMinor", 0),
                );
              },
              ' xsi:type="Device_t"',
            );
          },
          ' Sport="Biking"',
        ),
      ),
    namespaces,
  );
  return `<?xml version="1.0" encoding="UTF-8"?>\n${file.text}`;
}

const entities: Readonly<Record<string, string>> = {
  "<": "&lt;",
  ">": "&gt;",
  "&": "&amp;",
  '"': "&quot;",
  "'": "&apos;",
};

/** Escapes a text for XML, and leaves out characters that no XML file may hold, not even escaped. */
export function xmlEscape(text: string): string {
  return text
    .replace(/[^\t\n\r\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu, "")
    .replace(/[<>&"']/g, (character) => entities[character]);
}
