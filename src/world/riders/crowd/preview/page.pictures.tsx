// People beside the road in a world's light: ?sheet=clips&style=man_suit&graphics=low. Each row of `clips` is a film strip of eight moments.
import { Group, Vector3, WebGLRenderer } from "three";
import { isSoftwareRenderer } from "../../../quality/gpuName";
import { qualityPreset } from "../../../quality/preset";
import { rendererName } from "../../../quality/probeGraphics";
import type { Tier } from "../../../quality/tiers";
import { themePresets } from "../../../routes/themes";
import { personLook } from "../../../scenery/people/personColors";
import { type Angle, Studio } from "../../../view/preview/models/studio";
import { clipFrames } from "../clips";
import { createCrowd } from "../createCrowd";
import type { CrowdMember, CrowdQuality } from "../records";
import { pedestrianStyles } from "../styles";

interface Row { members: readonly CrowdMember[]; angle: Angle; heightPx: number; quality?: CrowdQuality }

const query = new URLSearchParams(location.search);
const style = query.get("style") ?? "woman_casual";
const preset = qualityPreset((query.get("graphics") ?? "high") as Tier, false);
const still = { y: 0, speed: 0, dirRad: 0 };
const paceMs = { Walk: 1.4, Run: 3 } as Partial<Record<string, number>>;
const sideOf: Partial<Record<string, number>> = { Walk: 75, Run: 75, Sit: 60 };

const everybody = pedestrianStyles.map(({ id }, i): CrowdMember => ({ ...still, x: 1.05 * i, z: 0, phase: 0.31 * i, style: id }));
const strip = ([clip]: (typeof clipFrames)[number], quality?: CrowdQuality): Row => {
  const turn = sideOf[clip] ?? 25;
  const angle = turn * Math.PI / 180;
  // In a row across the picture, each one seen from the same side.
  const members = Array.from({ length: 8 }, (_, i): CrowdMember =>
    ({ ...still, x: 1.3 * i, z: 0, dirRad: angle, speed: paceMs[clip] ?? 0, clip, phase: i / 8, style }));
  return { members, angle: { turn: 0, pitch: 4 }, heightPx: 230, quality };
};
const spectators = Array.from({ length: 16 }, (_, i): CrowdMember => ({
  ...still, x: 0.72 * i + 0.2 * Math.sin(7 * i), z: -0.9 * (i % 2) + 0.25 * Math.sin(5 * i), dirRad: 0.3 * Math.sin(3 * i), phase: 0.6180339 * i, scene: "country",
  clip: (["Clap", "Idle", "Wave", "Idle", "Clap", "Clap", "Wave"] as const)[i % 7], ...personLook(i + 40),
}));

const sheets: Record<string, readonly Row[]> = {
  everybody: [25, 110, 200].map((turn) => ({ members: everybody.map((member) => ({ ...member, dirRad: -turn * Math.PI / 180 })), angle: { turn: 0, pitch: 3 }, heightPx: 320 })),
  clips: clipFrames.map((clip) => strip(clip)),
  spectators: [{ members: spectators, angle: { turn: 0, pitch: 5 }, heightPx: 420 }, { members: spectators, angle: { turn: 35, pitch: 3 }, heightPx: 420 }],
  close: [0, 3, 6].map((first) => ({
    members: everybody.slice(first, first + 3).flatMap((member, i) => [-20, -150].map((turn, k) => ({ ...member, x: 1.4 * i + 0.7 * k, dirRad: turn * Math.PI / 180 }))),
    angle: { turn: 0, pitch: 2 }, heightPx: 640, quality: "high" as const,
  })),
};

try {
  const renderer = new WebGLRenderer({ antialias: true });
  if (isSoftwareRenderer(rendererName(renderer.getContext()))) renderer.capabilities.getMaxAnisotropy = () => 1;
  const studio = new Studio(renderer, new Group(), themePresets.hills, preset);
  await studio.open("noon");
  for (const { members, angle, heightPx, quality = "medium" } of sheets[query.get("sheet") ?? "everybody"]) {
    const stand = new Group();
    const crowd = createCrowd(stand, members, quality);
    await crowd.ready;
    crowd.update(0, undefined, new Vector3());
    studio.place(stand);
    document.body.append(...studio.photograph([angle], innerWidth, heightPx));
    crowd.dispose();
  }
} finally {
  document.title = "ready";
}
