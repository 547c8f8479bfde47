import { jpg } from "../kit/images";
import { joined, pointOf } from "../kit/mesh";
import type { Model, ModelMesh, Paint } from "../kit/model";
import { bodyMesh, bodyShape } from "./body/body";
import { bodyBones } from "./body/bones";
import { eyeCoordinates, openEyes } from "./body/eyes";
import type { Form } from "./body/form";
import { bodyMorphs } from "./body/morphs";
import { bodyWeights } from "./body/weights";
import { eyeField, faceField, spread } from "./skin/layout";
import { meanSkin, skinPicture, type Tone, tones } from "./skin/skin";

/** How old a skin looks, by the name of its age. */
export const ages = { jung: 0, mittel: 1, alt: 2 } as const;
export type Figure = "m" | "w";

/** All skins of a figure, each with its own file; the first one lies in the model. */
export const skins = (figure: Figure) =>
  (Object.keys(tones) as Tone[]).flatMap((tone) =>
    Object.entries(ages).map(([age, years]) => ({
      name: `${tone}-${age}`,
      tone,
      person: { isFemale: figure === "w", age: years },
      file: tone === "hell" && age === "jung" ? null : `rider_haut_${figure}_${tone}_${age}.jpg`,
    })),
  );

export const skinFile = (tone: Tone, person: { isFemale: boolean; age: number }) =>
  jpg(skinPicture(tone, person), { quality: 80 });

/** Levels of detail by the name of their mesh, with the columns and rows of an eye's grid. */
const levels = {
  Fahrer: { fineness: 0, eye: [10, 4] },
  Fahrer_schlicht: { fineness: 1, eye: [6, 2] },
  Fahrer_fern: { fineness: 2, eye: undefined },
} as const;

/** A rider's body in a T-pose, to be dressed and posed by the program. */
export async function rider(figure: Figure): Promise<Model> {
  const form: Form = { isFemale: figure === "w", isRider: true };
  const scale = form.isFemale ? 0.95 : 1;
  const shape = bodyShape(form);
  const bones = bodyBones();
  const paint = { picture: await skinFile("hell", { ...form, age: 0 }) };

  const meshes = Object.entries(levels).map(([name, { fineness, eye }]): ModelMesh => {
    const skin = spread(bodyMesh(shape, fineness));
    const eyes = eye ? openEyes(shape, eye) : undefined;
    const mesh = eyes ? joined(skin.mesh, eyes) : skin.mesh;
    const coordinates = [
      ...skin.coordinates,
      ...(eyes?.shades.flatMap((_, i) => eyeCoordinates(pointOf(eyes.positions, i))) ?? []),
    ];
    const positions = mesh.positions.map((value) => value * scale);
    const morphs = Object.entries(bodyMorphs(mesh.positions, form)).map(([morph, moves]) => [
      morph,
      moves.map((value) => value * scale),
    ]);
    return {
      name,
      parts: [
        {
          material: "haut",
          mesh: { ...mesh, positions },
          paint: { ...paint, coordinates } satisfies Paint,
          skin: bodyWeights(mesh.positions, bones),
          attributes: { _TPOSE: positions },
          morphs: Object.fromEntries(morphs) as Record<string, number[]>,
        },
      ],
    };
  });
  return {
    meshes,
    skeleton: bones.map((bone) => ({ ...bone, at: [bone.at[0] * scale, bone.at[1] * scale, bone.at[2] * scale] })),
    extras: riderExtras(figure),
  };
}

/** Tells the program where eyes and face lie in the texture, and which other skins there are. */
function riderExtras(figure: Figure): Record<string, unknown> {
  return {
    // Lashes (`wimpern`) lie outside of the texture: these riders have none of their own.
    atlas: {
      augen: [...eyeField],
      wimpern: [2, 2, 2, 2],
      gesicht: {
        von: [...faceField],
        abbildung: [
          [1, 0, 0],
          [0, 1, 0],
        ],
      },
    },
    haut: {
      standard: "hell-jung",
      varianten: Object.fromEntries(
        skins(figure).map(({ name, tone, person, file }) => [name, { mittel: meanSkin(tone, person), datei: file }]),
      ),
    },
  };
}
