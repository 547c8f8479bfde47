import { BufferAttribute, BufferGeometry, Group, Mesh } from "three";
import type { Steps } from "../../../../core/steps";
import type { HeightAt } from "../../../landscape/buildSite";
import { assembleLandmark, type LandmarkBuilderSet, landmarkBuilders } from "../kit/assembleLandmark";
import { lantern, rockLump } from "../kit/details";
import { landmarkMaterials } from "../kit/landmarkMaterials";
import { landmarkPalette, landmarkTiles } from "../kit/landmarkPalette";
import { framedWindow } from "../kit/openings";
import { aroundAxis, faceOutward, footBelow, frontSteps, roundRailing } from "../kit/rings";
import { gableRoof } from "../kit/towers";
import type { LandmarkPlan } from "./landmarkBuilder";

const { white, red, granite, stoneLight, stoneDark, woodDark, iron, roofRed, warmLight } = landmarkPalette;
const { rough, fine, plain, boards, slate, rock } = landmarkTiles;

const lightM = 23.25;
const beamM = 90;
const turnPerS = 0.9;
const [footM, galleryM] = [0.8, 21];

const towerRadius = (y: number): number => 3.1 - (0.95 * (y - footM)) / (galleryM - footM);

/** A striped tower above a cliff, with its keeper's house beside it. At night two beams sweep around it. */
export function* buildLighthouse({ level, groundAt }: LandmarkPlan): Steps<Group> {
  const set = landmarkBuilders(6101);
  set.stone.sootH = 3;
  const isHigh = level === "high";
  tower(set, isHigh, groundAt);
  yield;
  stairWindows(set, !isHigh);
  yield;
  lamp(set, isHigh);
  yield;
  keepersHouse(set, isHigh, groundAt);
  yield;
  if (isHigh) {
    rocksAtFoot(set, groundAt);
    yield;
  }
  const model = yield* assembleLandmark("leuchtturm", set, level);
  const beams = lightBeams();
  model.add(beams);
  model.userData.tick = (timeS: number) => {
    beams.rotation.y = turnPerS * timeS;
  };
  return model;
}

function tower(set: LandmarkBuilderSet, isHigh: boolean, groundAt: HeightAt): void {
  const { stone: b } = set;
  const sides = isHigh ? 20 : 12;
  const foot = footBelow(groundAt, -5, -5, 5, 5, 3);
  b.prism(0, 0, foot, footM - 0.25, 5 + 0.1 * (footM - foot), 5, sides, granite, rough, { top: null, round: true });
  b.prism(0, 0, footM - 0.25, footM, 5.12, 5.12, sides, stoneLight, fine, { base: true });
  b.prism(0, 0, footM, footM + 0.45, 3.42, 3.3, sides, stoneLight, fine, { round: true });
  const bandM = (galleryM - footM) / 6;
  for (let k = 0; k < 6; k++) {
    const [low, high] = [footM + k * bandM, footM + (k + 1) * bandM];
    b.prism(0, 0, low, high, towerRadius(low), towerRadius(high), sides, k % 2 ? red : white, plain, {
      top: null,
      vary: 0.02,
      round: true,
    });
  }
  b.box(-0.6, footM, 2.5, 0.6, 3, 3.22, woodDark, boards);
  for (const x of [-0.85, 0.6]) b.box(x, footM, 2.5, x + 0.25, 3, 3.38, stoneLight, fine);
  b.box(-0.95, 3, 2.5, 0.95, 3.25, 3.55, white, plain, { skip: [] });
  frontSteps(b, groundAt, 0, 4.95, 2, footM);
}

/** Windows that follow the stair around the tower. */
function stairWindows(set: LandmarkBuilderSet, isFlat: boolean): void {
  const both = [set.stone, set.glow];
  for (let k = 0; k < 5; k++) {
    const [y, rad] = [4 + 3.4 * k, Math.PI / 2 + 1.3 * k];
    for (const builder of both) faceOutward(builder, rad);
    framedWindow(set, 0, y, towerRadius(y), 0.56, 0.9, {
      frame: stoneLight,
      light: k % 2 ? undefined : warmLight,
      isFlat,
    });
  }
  for (const builder of both) builder.frame();
}

/** The gallery, and the lantern with its lens, which one sees between the lantern's bars. */
function lamp({ stone: b, glow }: LandmarkBuilderSet, isHigh: boolean): void {
  const sides = isHigh ? 20 : 12;
  b.prism(0, 0, galleryM - 0.9, galleryM - 0.15, 2.2, 3.05, sides, white, plain, { top: null, round: true });
  b.prism(0, 0, galleryM - 0.15, galleryM, 3.2, 3.2, sides, stoneLight, fine, { base: true });
  roundRailing(b, 3.05, galleryM, 1.05, sides, iron, 0.08, isHigh ? 20 : 0);
  b.prism(0, 0, galleryM, 22.1, 1.75, 1.75, sides, white, plain, { round: true });
  glow.prism(0, 0, 22.35, 24.15, 0.8, 0.8, 10, 0xfff0c0, plain, { vary: 0 });
  b.prism(0, 0, 22.1, 22.35, 0.5, 0.9, 10, iron, plain);
  b.prism(0, 0, 24.15, 24.5, 0.9, 0.5, 10, iron, plain, { base: true });
  const bars = 10;
  for (let k = 0; k < bars; k++) {
    const [at, next] = [k, k + 1].map(
      (corner) => (y: number) => aroundAxis(1.62, y, ((2 * corner + 1) * Math.PI) / bars),
    );
    const [x, , z] = at(0);
    b.prism(x, z, 22.1, 24.5, 0.06, 0.06, 4, red, plain, { top: null, vary: 0 });
    if (isHigh) b.beam(at(23.3), next(23.3), 0.05, 0.05, red, plain);
  }
  b.prism(0, 0, 24.5, 24.7, 2, 2, sides, red, plain, { base: true, round: true });
  b.prism(0, 0, 24.7, 25.5, 2, 1.3, sides, red, plain, { top: null, vary: 0.01, round: true });
  b.prism(0, 0, 25.5, 26, 1.3, 0.45, sides, red, plain, { top: null, vary: 0.01, round: true });
  b.prism(0, 0, 26, 26.5, 0.35, 0.2, 8, iron, plain);
  b.prism(0, 0, 26.5, 27.4, 0.04, 0.03, 6, iron, plain);
}

/** The keeper's house. It stands towards the cliff's edge, so its foundation goes down as far as the ground does. */
function keepersHouse(set: LandmarkBuilderSet, isHigh: boolean, groundAt: HeightAt): void {
  const { stone: b, glow } = set;
  const foot = footBelow(groundAt, 4.2, -1.5, 11.5, 4.5, 2);
  b.box(4.2, foot, -1.5, 11.5, footM - 0.2, 4.5, granite, rough);
  b.box(4.1, footM - 0.2, -1.6, 11.6, footM, 4.6, stoneLight, fine, { skip: [] });
  b.box(4.6, footM, -1.1, 11.1, 4.2, 4.1, white, plain, { vary: 0.02 });
  gableRoof(b, 4.6, 11.1, -1.1, 4.1, 4.2, 2.6, true, roofRed, slate, { color: white, tile: plain }, 0.45);
  b.box(9.6, 4.6, 0.6, 10.3, 7.5, 1.3, granite, fine);
  b.box(9.5, 7.5, 0.5, 10.4, 7.65, 1.4, stoneLight, fine, { skip: [] });
  // Joins the house to the tower.
  b.box(2.2, footM, 0.2, 4.7, 3, 2.6, white, plain, { vary: 0.02 });
  gableRoof(b, 2.2, 4.7, 0.2, 2.6, 3, 0.8, true, roofRed, slate, null, 0.15);
  b.box(3.1, footM, 2.5, 4.05, 2.75, 2.66, woodDark, boards);
  const look = { frame: stoneLight, isFlat: !isHigh };
  for (const [x, isLit] of [
    [6, true],
    [8, true],
    [10, false],
  ] as const)
    framedWindow(set, x, 1.8, 4.1, 0.9, 1.2, { ...look, light: isLit ? warmLight : undefined });
  b.frame(11.1, 0, 1.5, -Math.PI / 2);
  framedWindow(set, 0, 1.8, 0, 0.9, 1.2, look);
  framedWindow(set, 0, 4.6, 0, 0.6, 0.8, look);
  b.frame();
  if (!isHigh) return;
  b.box(4.95, 3.05, 4.1, 5.03, 3.11, 4.5, iron, plain, { skip: [] });
  lantern(glow, b, 4.99, 2.62, 4.42, 0.3);
}

/** Natural rock that comes up through the grass around the plinth. None hangs on the cliff. */
function rocksAtFoot({ stone: b }: LandmarkBuilderSet, groundAt: HeightAt): void {
  for (let k = 0; k < 13; k++) {
    const rad = Math.PI * (0.72 + (1.25 * k) / 12);
    const [x, , z] = aroundAxis(5.5 + 0.5 * (k % 3), 0, rad);
    const ground = groundAt(x, z);
    if (ground < -0.6) continue;
    rockLump(
      b,
      x,
      ground - 0.1,
      z,
      0.8 + 0.3 * (k % 4),
      0.35 + 0.15 * (k % 3),
      0.7 + 0.25 * ((k + 1) % 3),
      stoneDark,
      rock,
      6110 + k,
      1,
    );
  }
}

/** Two cones of light. Narrower ones lie within each, so that it fades towards its edges. */
function lightBeams(): Group {
  const geometry = beamGeometry();
  const beams = Object.assign(new Group(), { name: "leuchtturm-strahl" });
  beams.position.y = lightM;
  for (const turn of [0, Math.PI]) {
    const beam = Object.assign(new Mesh(geometry, landmarkMaterials().beam), {
      renderOrder: 5,
      frustumCulled: false,
      matrixAutoUpdate: false,
    });
    beam.rotation.y = turn;
    beam.updateMatrix();
    beams.add(beam);
  }
  return beams;
}

/**
 * Radii of a beam's cones at their far end. There are six: `beamLayers` of the beams' material counts both sides of
 * each.
 */
const beamRadii = [4.5, 3.9, 3.3, 2.6, 1.8, 0.9];
const beamSides = 10;
const beamPieces = 5;
/** Brightness of a beam at the lamp. It is low enough to see through at night, like mist that a lamp lights. */
const beamLight = 0.2;

function beamGeometry(): BufferGeometry {
  const [positions, colours, index]: number[][] = [[], [], []];
  for (const radius of beamRadii) {
    for (let piece = 0; piece <= beamPieces; piece++) {
      const along = piece / beamPieces;
      const light = (beamLight * (1 - along) ** 2) / beamRadii.length;
      for (let side = 0; side <= beamSides; side++) {
        const rad = (side / beamSides) * 2 * Math.PI;
        const at = positions.length / 3;
        positions.push(along * beamM, along * radius * Math.cos(rad), along * radius * Math.sin(rad));
        colours.push(light, light, light);
        if (piece < beamPieces && side < beamSides)
          index.push(at, at + 1, at + beamSides + 1, at + 1, at + beamSides + 2, at + beamSides + 1);
      }
    }
  }
  return new BufferGeometry()
    .setAttribute("position", new BufferAttribute(new Float32Array(positions), 3))
    .setAttribute("color", new BufferAttribute(new Float32Array(colours), 3))
    .setIndex(index);
}
