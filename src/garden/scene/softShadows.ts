import { ShaderChunk } from 'three'

/**
 * The toolkit softens the edge of a shadow with noise, which is seen as grain close up. These nine looks at the shadow
 * map, the inner ones counting more, give an even edge at the same cost.
 */
const evenEdge = /* glsl */ `
  vec3 reach = vec3( radius, 0.0 );
  vec2 at = shadowCoord.xy;
  float depth = shadowCoord.z;
  #define litAt( offset ) texture( shadowMap, vec3( at + offset, depth ) )
  shadow = 0.25 * litAt( vec2( 0.0 ) )
    + 0.125 * ( litAt( reach.xz ) + litAt( - reach.xz ) + litAt( reach.zy ) + litAt( - reach.zy ) )
    + 0.0625 * ( litAt( reach.xy ) + litAt( - reach.xy ) + litAt( vec2( reach.x, - reach.y ) ) + litAt( vec2( - reach.x, reach.y ) ) );
  #undef litAt
`

const grainyEdge = /float phi = interleavedGradientNoise[^;]*;\s*shadow = \([^;]*\) \* 0\.2;/

/** Once, before the first scene is drawn. */
export function softenShadows(): void {
  ShaderChunk.shadowmap_pars_fragment = ShaderChunk.shadowmap_pars_fragment.replace(grainyEdge, evenEdge)
}
