import type { Side } from "../../records";
import { roadHalfWidthM, roadProfileHeight, walkEndM } from "../../routes/roadProfile";

/**
 * A cross-section of the road: metres to the right of its middle, and above it. Surfaces face up where points run from
 * left to right.
 */
export type Profile = readonly (readonly [lat: number, h: number])[];

const edge = roadHalfWidthM;

export const roadProfile: Profile = [
  [-edge, 0],
  [0, 0.04],
  [edge, 0],
];

/* Shapes beside the road are those of its right-hand side; `onSide` gives the left one. */

/** Step from the asphalt down to what lies beside it. Without it, one would look through below the road's edge. */
const step: Profile = [
  [edge - 0.02, 0],
  [edge, -0.02],
];

export const gravelShoulder: Profile = [...step, [5.7, -0.1]];
export const sandShoulderMiddle = 5.15;
export const sandShoulder: Profile = [...step, [sandShoulderMiddle, -0.06], [5.7, -0.1]];
export const vergeProfile: Profile = [
  [5.7, -0.1],
  [6.4, -0.2],
  [7.2, -0.31],
  [8, -0.4],
  [8.8, -0.47],
  [9.6, -1.2],
  [11.2, -3.4],
];
/** Verge that begins at the asphalt: gravel shoulders let the ground below them through. */
export const vergeBelowGravel: Profile = [[edge, -0.06], ...vergeProfile];

export const kerbProfile = { gutter: 5.15, face: 5.2, back: 5.42, top: 0.1, walk: walkEndM };
const { gutter, face, back, top, walk } = kerbProfile;
export const gutterShape: Profile = [...step, [gutter, -0.06], [face, -0.06]];
export const kerbShape: Profile = [
  [face, -0.06],
  [face, top - 0.015],
  [face + 0.015, top],
  [back, top],
];
export const walkBesideRows: Profile = [
  [back, top],
  [5.7, top],
  [6.6, -0.1],
  [6.6, -0.6],
];
export const walkShape: Profile = [
  [back, top],
  [walk, top],
  [walk, -0.6],
];

/**
 * Asphalt that joins the road to a link: from the road's edge down to below the link's asphalt, which lies a little
 * deeper.
 */
export const apronShape: Profile = [
  [edge, 0],
  [5.7, -0.06],
  [6.4, -0.19],
];

const railLat = 5.6;
export const railFace: Profile = [
  [railLat, 0.45],
  [railLat + 0.06, 0.55],
  [railLat, 0.62],
  [railLat + 0.06, 0.69],
  [railLat, 0.78],
];
export const railBack: Profile = railFace.map(([lat, h]) => [lat + 0.03, h] as const).reverse();

export const bridgeDeck: Profile = [
  [5.8, -0.05],
  [5.8, -1.3],
  [-5.8, -1.3],
  [-5.8, -0.05],
];
export const bridgeEdge: Profile = [...step, [5.8, -0.05]];
/** Edge of a bridge's road where carriageways beside it merge with it. */
export const mergingEdge: Profile = [...step, [edge, -0.1]];
export const bridgeParapet = (height: number): Profile => [
  [5.45, -0.05],
  [5.45, height],
  [5.85, height],
  [5.85, -1.3],
];

export const tunnelVault: Profile = Array.from({ length: 17 }, (_, k) => [
  6.2 * Math.cos((k * Math.PI) / 16),
  7.2 * Math.sin((k * Math.PI) / 16) - 0.2,
]);
/** Ground between the asphalt and a tunnel's wall, where no verge lies. */
export const tunnelKerb: Profile = [...step, [6.2, -0.1]];
export const portalFace: Profile = [
  [-7.8, -0.3],
  [-7.8, 8.6],
  [7.8, 8.6],
  [7.8, -0.3],
  [6.2, -0.3],
  ...tunnelVault,
  [-6.2, -0.3],
];

const wallLat = 7.2;
export const villageWall: Profile = [
  [wallLat, -0.4],
  [wallLat, 0.85],
  [wallLat + 0.45, 0.85],
  [wallLat + 0.45, -0.4],
];
/**
 * Distance of a field's wall from the road's middle. Field walls and fences stand on the ground, not at the road's
 * altitude.
 */
export const fieldWallLat = 9.2;
export const fieldWall: Profile = [
  [fieldWallLat, -0.3],
  [fieldWallLat, 0.7],
  [fieldWallLat + 0.5, 0.7],
  [fieldWallLat + 0.5, -0.3],
];
export const fenceRails = (lat: number): Profile[] =>
  [0.55, 1].flatMap((h): Profile[] => [
    [
      [lat, h],
      [lat, h + 0.12],
    ],
    [
      [lat, h + 0.12],
      [lat, h],
    ],
  ]);

export function onSide(profile: Profile, side: Side): Profile {
  return side > 0 ? profile : profile.map(([lat, h]) => [-lat, h] as const).reverse();
}

/** Height of the ground beside the road, above the road's altitude, as the verge is drawn. */
export function roadsideHeight(lateralM: number): number {
  const beside = Math.abs(lateralM);
  return beside <= vergeProfile[0][0] ? roadProfileHeight(lateralM) : heightOn(vergeProfile, beside);
}

/** Height of the asphalt where a link joins the road, above the road's altitude. */
export const joinedHeight = (besideM: number): number =>
  besideM <= edge ? roadProfileHeight(besideM) : heightOn(apronShape, besideM);

/**
 * Height of a profile at a distance from the road's middle. Beyond both of its ends, it goes on level. The profile has
 * to run to the right.
 */
export function heightOn(profile: Profile, lat: number): number {
  const next = profile.findIndex(([point]) => point >= lat);
  if (next <= 0) return profile.at(next)![1];
  const [[lat0, h0], [lat1, h1]] = [profile[next - 1], profile[next]];
  return h0 + ((h1 - h0) * (lat - lat0)) / (lat1 - lat0);
}
