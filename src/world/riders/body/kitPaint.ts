import { Color, MeshStandardMaterial } from "three";
import { materialPatch } from "../../shaders/shaderPatch";
import { applyRiderFill } from "../figure/riderFill";
import type { KitColors } from "../kitColors";
import type { BodyFrame, RiderBodyModel } from "./riderBodyModel";

const parts = ["jersey", "second", "accent", "shorts", "shortsAccent", "gloves", "socks", "shoes", "hair"] as const;

/** A kit in plain colours on the bare body, by its places in the T-pose. */
const patch = materialPatch<{ frame: BodyFrame; kit: KitColors }>("rider kit", {
  key: "-rider-kit",
  edit({ vertex, fragment, uniforms }, { frame, kit }) {
    uniforms.uKit = { value: parts.map((part) => new Color(kit[part])) };
    uniforms.uTall = { value: frame.ys.at(-1)! / frame.ym.at(-1)! };
    vertex.declare("attribute vec3 tpose;\nvarying vec3 vAtRest;\nuniform float uTall;");
    vertex.after("#include <begin_vertex>", "vAtRest = tpose / uTall;");
    fragment.declare(`varying vec3 vAtRest;\nuniform vec3 uKit[${parts.length}];\n${parts.map((part, i) => `#define ${part}_ uKit[${i}]`).join("\n")}`);
    fragment.after("#include <map_fragment>", `
      float out_ = abs(vAtRest.x), up = vAtRest.y, front = vAtRest.z + 0.006, high = up - 1.705;
      vec3 bare = diffuseColor.rgb;
      float scalp = max((1.0 - smoothstep(-0.016, -0.004, front)) * smoothstep(-0.094, -0.072, high), smoothstep(0.024, 0.052, high - 0.25 * max(front, 0.0)));
      if (up > 1.56) diffuseColor.rgb = vMapUv.x > 0.84 && vMapUv.y < 0.158 ? bare : mix(bare, hair_, scalp);
      else if (out_ > 0.2 && up > 1.2) diffuseColor.rgb = out_ < 0.326 ? jersey_ : out_ < 0.35 ? accent_ : out_ > 0.67 ? gloves_ : bare;
      else if (up > 1.06) diffuseColor.rgb = up + 0.4 * vAtRest.z > 1.525 ? bare : jersey_;
      else if (up > 0.6) diffuseColor.rgb = up > 0.612 && up < 0.636 ? shortsAccent_ : shorts_;
      else if (up < 0.24) diffuseColor.rgb = up < 0.115 ? shoes_ : socks_;`);
  },
  samples: () => [],
});

export function kitMaterial({ material: { map }, frame }: RiderBodyModel, kit: KitColors): MeshStandardMaterial {
  const material = patch(new MeshStandardMaterial({ map, roughness: 0.72 }), { frame, kit });
  applyRiderFill(material);
  return material;
}
