import { type Material, Object3D } from "three";
import { Disposer } from "../../../core/disposer";
import type { Steps } from "../../../core/steps";
import { bodyMaterial } from "../body/bodyMaterial";
import type { RiderBodyModel, RiderBodyModels } from "../body/riderBodyModel";
import { modelSkin } from "../body/skinTextures";
import { kitLook } from "../kitColors";
import { defaultLook } from "../looks";
import { releaseRiderShadows, RiderRig } from "../rig/riderRig";
import { JointedShape } from "./jointedShape";
import { paintsOf } from "./paints";
import { riderMaterial } from "./riderMaterial";
import { simpleHelmet } from "./simpleHelmet";

/**
 * Creates every body with gear, as a rider and as a ghost. Hidden in a scene, they have their shaders prepared before
 * anybody joins who needs them.
 */
export function* bodySamples(bodies: RiderBodyModels, ghost: Material): Steps<{ root: Object3D; dispose: () => void }> {
  const owned = new Disposer();
  const root = new Object3D();
  root.visible = false;
  owned.defer(releaseRiderShadows);
  const gear = owned.own(riderMaterial());
  for (const model of [bodies, ...(bodies.female ? [bodies.female] : [])]) {
    owned.defer(() => takeOffCard(model));
    const skin = owned.own(bodyMaterial(model, defaultLook, kitLook(defaultLook), { name: "", isOwn: true }));
    // The small skin will do: the large one is only for somebody who is seen.
    skin.map = modelSkin(model, 0);
    for (const isGhost of [false, true]) {
      const rig = owned.own(new RiderRig(model, { material: isGhost ? ghost : skin, isGhost }));
      rig.attachPivot(
        "Head",
        new JointedShape([simpleHelmet(model.frame.head, false)]).painted(paintsOf(defaultLook, 0)),
        isGhost ? ghost : gear,
      );
      rig.wear();
      root.add(rig.object);
      yield;
    }
  }
  return { root, dispose: () => owned.dispose() };
}

/**
 * Frees what a body has on the graphics card. Bodies serve the next ride, too, but the textures with their morph
 * targets are only freed with their geometries. Until then three.js holds on to this ride's renderer, and so to its
 * whole world.
 */
function takeOffCard({ hd, low, far }: RiderBodyModel): void {
  for (const { geos } of [hd, low, far]) for (const geometry of geos) geometry.dispose();
}
