import { type Material, MeshStandardMaterial } from "three";
import { windUniforms } from "../../nature/weather/windUniforms";
import { materialPatch } from "../../shaders/shaderPatch";

interface Cloth {
  /** Axis along which the cloth reaches away from its pole. */
  axis: "x" | "z";
  /** Place of the pole along `axis`. */
  offset: number;
}

/** Lets a flag hang in calm air and wave in the wind. */
export function addWindSway<M extends Material>(material: M, axis: Cloth["axis"] = "x", offset = 0): M {
  return sway(material, { axis, offset });
}

const sway = materialPatch<Cloth>("waving flags", {
  key: ({ axis, offset }) => `-wind-${axis}-${offset}`,
  edit({ vertex, uniforms }, { axis, offset }) {
    const { uWindTime, uWindStrength, uFlagPhase } = windUniforms;
    Object.assign(uniforms, { uWindTime, uWindStrength, uFlagPhase });
    vertex.declare("uniform float uWindTime;\nuniform float uWindStrength;\nuniform float uFlagPhase;");
    vertex.after(
      "#include <begin_vertex>",
      /* glsl */ `
{
  float fromPole = max( 0.0, position.${axis} - ${offset.toFixed(3)} );
  float wave = sin( 3.2 * fromPole - uFlagPhase ) + 0.4 * sin( 7.1 * fromPole - 11.0 * uWindTime );
  transformed.${axis === "x" ? "z" : "x"} += wave * fromPole * 0.12 * ( 0.25 + uWindStrength );
  transformed.y -= 0.05 * fromPole * ( 1.0 - uWindStrength );
}`,
    );
  },
  samples: (apply) => (["x", "z"] as const).map((axis) => apply(new MeshStandardMaterial(), { axis, offset: 0.2 })),
});
