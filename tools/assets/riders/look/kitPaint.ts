import { Color } from "three";
import { materialPatch } from "../../../../src/world/shaders/shaderPatch";

const colours = { jersey: 0x1f6fd0, second: 0xffffff, accent: 0xff7a3d, shorts: 0x1a1c22, socks: 0xf4f4f4, hair: 0x2e2119 };

/** Jersey, shorts, socks, gloves and short hair on the bare body, by its places in the T-pose of somebody 1.81 m tall. */
export const dressed = materialPatch<{ scale: number }>("kit on the contact sheet", {
  key: ({ scale }) => `sheet-kit-${scale}`,
  edit({ vertex, fragment }, { scale }) {
    vertex.declare("attribute vec3 _tpose;\nvarying vec3 vAtRest;");
    vertex.after("#include <begin_vertex>", `vAtRest = _tpose / ${scale.toFixed(3)};`);
    fragment.declare(`varying vec3 vAtRest;\n${Object.entries(colours).map(([name, colour]) => `const vec3 ${name} = vec3(${new Color(colour).toArray().map((value) => value.toFixed(4)).join()});`).join("\n")}`);
    fragment.after("#include <map_fragment>", `
      float out_ = abs(vAtRest.x), up = vAtRest.y, front = vAtRest.z + 0.006, high = up - 1.705;
      if (up < 0.075) discard;
      vec3 bare = diffuseColor.rgb;
      float scalp = max((1.0 - smoothstep(-0.016, -0.004, front)) * smoothstep(-0.094, -0.072, high), smoothstep(0.024, 0.052, high - 0.25 * max(front, 0.0)));
      if (up > 1.56) diffuseColor.rgb = vMapUv.x > 0.84 && vMapUv.y < 0.158 ? bare : mix(bare, hair, scalp);
      else if (out_ > 0.2 && up > 1.2) diffuseColor.rgb = out_ < 0.326 ? jersey : out_ < 0.35 ? accent : out_ > 0.67 && out_ < 0.785 ? shorts : bare;
      else if (up > 1.06) diffuseColor.rgb = up + 0.4 * vAtRest.z > 1.525 ? bare : up > 1.19 && up < 1.235 ? second : up > 1.255 && up < 1.33 ? accent : jersey;
      else if (up > 0.6) diffuseColor.rgb = up > 0.612 && up < 0.636 ? accent : shorts;
      else if (up < 0.24) diffuseColor.rgb = up < 0.115 ? shorts : socks;`);
  },
  samples: () => [],
});
