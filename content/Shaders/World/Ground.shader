# The terrain: its vertex tone in flat islands of grass, with rock where it is steep. Vertex colours are halved to leave headroom.
shader "Vantor/World/Ground"
tag KeepsShape always
tag VantorHeadlightFamily Wall
keywords TRODDEN
queue 2005
color _FarColor #4F8A4A
color _RockColor #8B8A80
float _Islands 1

#common
#include "Surface.glsl"

varying vec3 vTone;

#vertex
void main()
{
    placeSurface();
    vTone = aColor.rgb * 2.;
}

#fragment
void main()
{
    vec3 normal = normalize(vNormal);
    // Seen from above, or on steep slopes from the side that they face: on either the noise would be drawn out into stripes by the other.
    vec2 plan = normal.y > .76 ? vPoint.xz : vec2(abs(normal.x) > abs(normal.z) ? vPoint.z : vPoint.x, vPoint.y * 1.25);
    vec4 fine = noiseAt(plan * .11);
    float growth = noiseAt(plan * .021).r * .7 + fine.g * .3;
    vec3 islands = mix(vec3(.84, .9, .94), mix(vec3(1.), vec3(1.17, 1.11, 1.), cut(growth, .58)), cut(growth, .44));
#ifdef TRODDEN
    vec4 near = noiseAt(plan * .55);
#else
    vec4 near = noiseAt(plan * vec2(.66, .21));
#endif
    // Ledges that catch the light, faces that turn from it, and cracks between them.
    vec3 rock = _RockColor.rgb * mix(vec3(.8, .83, .88), vec3(1.), cut(growth, .5));
    vec3 faces = mix(vec3(.82, .85, .9), mix(vec3(1.), vec3(1.16, 1.14, 1.08), cut(near.b, .58)), cut(near.r, .46));
    // From across a valley they would be a grey flicker.
    rock *= mix(vec3(1.), faces * (1. - .3 * lineCover(near.g - .5, .014, fwidth(near.g) + 1e-4)), saturate(gl_FragCoord.w * 60. - .3));
    float bare = cut(.58 + (fine.r - .5) * .4, normal.y) * _Islands;
    vec3 colour = mix(_FarColor.rgb * mix(vec3(1.), islands, _Islands) * vTone, rock, bare);
#ifdef TRODDEN
    // Pads and pavements: patches worn by wheels, stones that shine, and dirt between them.
    float worn = cut(fine.b * .55 + growth * .45, .5);
    colour *= (1. - .1 * worn) * (1. + .13 * cut(near.a, .63) - .16 * cut(near.b * .6 + near.g * .4, .6));
#else
    // Tufts, each with its shade beside it, stand thickest where the grass grows well.
    float tuft = near.a * .7 + near.r * .3 + growth * .2;
    vec3 blades = mix(vec3(.88, .92, .97), mix(vec3(1.), vec3(1.34, 1.2, .92), cut(tuft, .66)), cut(tuft, .46));
    colour *= mix(vec3(1.), blades, _Islands * (1. - bare));
#endif
    // A bank turns from the sun along an uneven line. Smooth as its triangles are, the dark would lie on it as a disc.
    float facing = dot(normal, _VantorKey.xyz) + (growth - .5) * .5;
    outColor = vec4(throughAir(litSurface(colour, toneAt(facing, shadeAt(vPoint)), normal, .3), vAir), 1.);
}
