import { type IUniform, InstancedMesh, MeshBasicMaterial, SphereGeometry } from "three";
import { materialPatch } from "../../shaders/shaderPatch";

/**
 * Shader lines that find how far the bulb's middle is from the picture's edge. All of a bulb takes that value, so that
 * it has one brightness.
 */
const edgeStep = /* glsl */ `
{
  vec4 bulb = projectionMatrix * modelViewMatrix * instanceMatrix * vec4( 0.0, 0.0, 0.0, 1.0 );
  vec2 seen = abs( bulb.xy / max( bulb.w, 0.0001 ) );
  vInPicture = bulb.w <= 0.0 ? 0.0 : 1.0 - smoothstep( 0.7, 1.0, max( seen.x, seen.y ) );
}`;

/**
 * Brightest colour of a bulb. With more, its glare would be a white ball several times as large as the lantern, and
 * hide it.
 */
const brightest = "vec3( 4.6, 3.4, 1.93 )";

/**
 * Dims bulbs towards the edge of the picture, down to `edgeBase` of their colour: the glare around a strong light would
 * otherwise vanish at once with the bulb that leaves the picture.
 */
export const dimAtEdge = materialPatch<IUniform<number>>("lamps at the edge of the picture", {
  key: "lamp-bulb-edge",
  edit({ vertex, fragment, uniforms }, edgeBase) {
    uniforms.uEdgeBase = edgeBase;
    vertex.declare("varying float vInPicture;");
    vertex.after("#include <project_vertex>", edgeStep);
    fragment.declare("varying float vInPicture;\nuniform float uEdgeBase;");
    fragment.after(
      "#include <color_fragment>",
      `diffuseColor.rgb = min( diffuseColor.rgb * mix( uEdgeBase, 1.0, vInPicture ), ${brightest} );`,
    );
  },
  samples: (apply) => [new InstancedMesh(new SphereGeometry(), apply(new MeshBasicMaterial(), { value: 1 }), 1)],
});
