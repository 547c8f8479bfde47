import { MeshStandardMaterial } from "three";
import { waterNoise } from "../../../nature/water/shading/waveShader";
import { materialPatch } from "../../../shaders/shaderPatch";
import { declareWorldPlace } from "../../../shaders/worldPlace";

/** The foam stays where a ship made it. Close by it is torn into threads; far away only its mean is left. */
const tearFoam = materialPatch("ship wakes", {
  key: "ship-wakes",
  edit(shader) {
    declareWorldPlace(shader);
    shader.fragment.declare(waterNoise);
    shader.fragment.after(
      "#include <color_fragment>",
      /* glsl */ `
{
  vec2 place = vPlace.xz + placeOrigin.xz;
  float foam = diffuseColor.a;
  float threads = 0.5 * waterNoise( 0.45 * place ) + 0.3 * waterNoise( 1.3 * place + 7.0 ) + 0.2 * waterNoise( 3.7 * place );
  float torn = smoothstep( 0.95 - 0.75 * foam, 1.3 - 0.75 * foam, threads + 0.25 ) * smoothstep( 0.0, 0.12, foam );
  float pixelM = sqrt( length( dFdx( place ) ) * length( dFdy( place ) ) );
  diffuseColor.a = opacity * mix( torn, 0.85 * foam, smoothstep( 0.2, 1.2, pixelM ) );
}`,
    );
  },
  samples: () => [wakeMaterial()],
});

/** Material of foam. The alpha of each vertex's colour says how much of it there is. */
export function wakeMaterial(): MeshStandardMaterial {
  return tearFoam(
    new MeshStandardMaterial({
      name: "kielwasser",
      color: 0xdfe6e4,
      roughness: 1,
      metalness: 0,
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -20,
    }),
  );
}
