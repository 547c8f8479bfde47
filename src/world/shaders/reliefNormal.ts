/**
 * `reliefNormal(normal, relief, uvDx, uvDy)` bends a flat face's normal by that of a picture that lies straight on it.
 * The directions of u and v follow from how they change from one pixel to the next, so that the geometry needs no
 * tangents.
 */
export const reliefNormalChunk = /* glsl */ `
vec3 reliefNormal( vec3 normal, vec3 relief, vec2 uvDx, vec2 uvDy ) {
  vec3 across = cross( dFdy( - vViewPosition ), normal );
  vec3 along = cross( normal, dFdx( - vViewPosition ) );
  vec3 tangent = across * uvDx.x + along * uvDy.x;
  vec3 bitangent = across * uvDx.y + along * uvDy.y;
  float size = max( dot( tangent, tangent ), dot( bitangent, bitangent ) );
  return size == 0.0 ? normal : normalize( ( tangent * relief.x + bitangent * relief.y ) * inversesqrt( size ) + normal * relief.z );
}`;
