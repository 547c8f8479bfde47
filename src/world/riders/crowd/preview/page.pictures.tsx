// People beside the road in a world's light: ?sheet=clips&style=man_suit&graphics=low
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
import type { ClipName, CrowdMember, CrowdQuality } from "../records";
import { pedestrianStyles } from "../styles";

/** People who stand together, and a row of pictures of them. */
interface Row {
  members: readonly CrowdMember[];
  angles: readonly Angle[];
  heightPx: number;
  quality?: CrowdQuality;
}

const query = new URLSearchParams(location.search);
const preset = qualityPreset((query.get("graphics") ?? "high") as Tier, false);
const still = { x: 0, y: 0, z: 0, speed: 0, dirRad: 0 };
const paceMs: Partial<Record<ClipName, number>> = { Walk: 1.4, Run: 3 };
const sideOf: Partial<Record<ClipName, number>> = { Walk: 75, Run: 75, Sit: 60 };
const styles = query.get("style")?.split(",") ?? pedestrianStyles.map(({ id }) => id);

const spectators = Array.from({ length: 16 }, (_, i): CrowdMember => ({
  ...still,
  x: 0.72 * i + 0.2 * Math.sin(7 * i),
  z: -0.9 * (i % 2) + 0.25 * Math.sin(5 * i),
  dirRad: 0.3 * Math.sin(3 * i),
  phase: 0.6180339 * i,
  scene: "country",
  clip: (["Clap", "Idle", "Wave", "Idle", "Clap", "Clap", "Wave"] as const)[i % 7],
  ...personLook(i + 40),
}));

const sheets: Record<string, () => readonly Row[]> = {
  /** Each from the front, the side and behind. */
  close: () =>
    styles.map((style) => ({
      members: [{ ...still, phase: 0, style }],
      angles: [20, 100, 200].map((turn) => ({ turn, pitch: 3 })),
      heightPx: Number(query.get("px") ?? 300),
      quality: "high",
    })),
  /** Film strips of eight moments. */
  clips: () =>
    clipFrames.flatMap(([clip]) =>
      Array.from({ length: 8 }, (_, i): Row => ({
        members: [
          { ...still, speed: paceMs[clip] ?? 0, clip, phase: i / 8, style: query.get("style") ?? "woman_casual" },
        ],
        angles: [{ turn: sideOf[clip] ?? 25, pitch: 4 }],
        heightPx: 230,
      })),
    ),
  spectators: () => [5, 35].map((turn) => ({ members: spectators, angles: [{ turn, pitch: 4 }], heightPx: 420 })),
};

try {
  const renderer = new WebGLRenderer({ antialias: true });
  if (isSoftwareRenderer(rendererName(renderer.getContext()))) renderer.capabilities.getMaxAnisotropy = () => 1;
  const studio = new Studio(renderer, new Group(), themePresets.hills, preset);
  await studio.open("noon");
  const rows = sheets[query.get("sheet") ?? "close"]();
  const columns = Math.max(1, Math.floor(innerWidth / (rows[0].heightPx * (rows[0].members.length > 1 ? 3 : 0.72))));
  for (const { members, angles, heightPx, quality = "medium" } of rows) {
    const stand = new Group();
    const crowd = createCrowd(stand, members, quality);
    await crowd.ready;
    crowd.update(0, undefined, new Vector3());
    studio.place(stand);
    document.body.append(...studio.photograph(angles, Math.floor(innerWidth / columns), heightPx));
    crowd.dispose();
  }
} finally {
  document.title = "ready";
}
