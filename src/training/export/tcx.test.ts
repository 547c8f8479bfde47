import { expect, it } from "vitest";
import { summarizeRide } from "../record/samples";
import type { RideRecord, RideSample } from "../records";
import { writeTcx, xmlEscape } from "./tcx";

function rideOf(seconds: number, more: Partial<RideSample> = {}): RideRecord {
  return summarizeRide(
    {
      id: "1",
      kind: "world",
      title: "",
      routeId: "domrunde",
      startedAt: Date.UTC(2024, 5, 1, 10, 0, 0, 750),
      ftpW: 250,
    },
    Array.from({ length: seconds }, (_, s) => ({
      s,
      powerW: s === 0 ? 260 : 200,
      cadenceRpm: 90,
      heartRateBpm: 140,
      speedMs: 8.333,
      distanceM: (s + 1) * 8.04,
      gradePct: 1,
      altM: 1.25,
      gear: 9,
      ...more,
    })),
  );
}

it("leaves out every pulse that nobody measured, and says what stays", () => {
  const text = writeTcx(rideOf(2, { heartRateBpm: null, cadenceRpm: 0 }));
  expect(text).not.toContain("HeartRate");
  expect(text.match(/<Cadence>0</g)).toHaveLength(2);
  expect(text.match(/<Time>.*</g)).toEqual(["<Time>2024-06-01T10:00:00Z<", "<Time>2024-06-01T10:00:01Z<"]);
});

it("writes one line for what belongs together", () => {
  const lines = writeTcx(rideOf(60, { xM: 0, zM: -111.32 }), { notes: "Ruhig <3\f", version: "2.7" }).split("\n");
  expect(lines[0]).toBe('<?xml version="1.0" encoding="UTF-8"?>');
  expect(lines.slice(-2)).toEqual(["</TrainingCenterDatabase>", ""]);
  expect(lines).toContain(
    "            <Position><LatitudeDegrees>-31.9990000</LatitudeDegrees><LongitudeDegrees>-23.0000000</LongitudeDegrees></Position>",
  );
  expect(lines).toContain(
    "            <Extensions><ns3:TPX><ns3:Speed>8.33</ns3:Speed><ns3:Watts>200</ns3:Watts></ns3:TPX></Extensions>",
  );
  expect(lines).toContain(
    "          <ns3:LX><ns3:AvgSpeed>8.04</ns3:AvgSpeed><ns3:AvgWatts>201</ns3:AvgWatts><ns3:MaxWatts>260</ns3:MaxWatts></ns3:LX>",
  );
  expect(lines).toContain("        <AverageHeartRateBpm><Value>140</Value></AverageHeartRateBpm>");
  expect(lines).toContain("      <Notes>Ruhig &lt;3</Notes>");
  expect(lines).toContain(
    "        <Version><VersionMajor>2</VersionMajor><VersionMinor>7</VersionMinor><BuildMajor>0</BuildMajor><BuildMinor>0</BuildMinor></Version>",
  );
});

it("keeps emoji, and drops half ones", () => {
  expect(xmlEscape("🚴 \ud83d a\tb\u0000\uffff'\"&")).toBe("🚴  a\tb&apos;&quot;&amp;");
});
