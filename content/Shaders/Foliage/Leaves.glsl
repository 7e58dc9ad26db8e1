// The light on painted plants. A texel says which way a leaf faces (r), how open it lies to the sky (g) and whether it is bark,
// stone or blossom (b); colours, air and lamps are worked out once a vertex.
#include "Shaders/Lighting.glsl"

flat varying vec3 vLeaf, vMark;
flat varying float vSide;       // the key light across the card
varying vec4 vPlace;            // in the atlas; the light that the card's facing and depth add; how near the lamps are
varying vec3 vLamps;
#ifdef LONG_CARD
varying vec4 vAir;
#else
flat varying vec4 vAir;
#endif

#ifdef VERTEX

// Squared, like the tones.
vec3 lampsOnLeaves(vec3 point)
{
    vec3 beams = headlightsAt(point, vec3(0.), 1., vec4(0.));
    vec3 light = beams / (1. + beams.g * _VantorHeadlightShape.y);
#ifdef VANTOR_STREET_LAMPS
    light += _VantorStreetLight.rgb * sqrt(streetPoolAt(point)) * 1.3;
#endif
    return light;
}

// Right is the way the picture's u runs, front looks at the viewer, shade goes from 0 to 1.
void lightCard(vec3 leaf, vec3 mark, vec3 right, vec3 front, float shade)
{
    vLeaf = eatGreen(leaf);
    vMark = eatGreen(mark);
    vSide = 1.7 * dot(right, _VantorKey.xyz);
    vPlace = vec4(aUv0.xy, .3 * dot(front, _VantorKey.xyz) - .62 * shade, 1.);
}

// 0 before a range fades in and after it has faded out.
float presence(vec4 range, float away)
{
    return (range.y > range.x ? saturate((away - range.x) / (range.y - range.x)) : 1.) * saturate((range.w - away) / (range.w - range.z));
}

#else

vec4 litLeaves(vec4 texel)
{
    float light = (texel.r - .5) * vSide + (texel.g - .5) * (1.3 + 1.1 * _VantorKey.y) + vPlace.z;
    float edge = 1. / (fwidth(light) * 1.2 + 1e-4), open = saturate((light + .32) * edge + .5), sunny = saturate((light - .22) * edge + .5);
    vec3 tone = mix(_VantorTones[0].rgb * .56, mix(_VantorTones[1].rgb * .78, _VantorTones[2].rgb * vec3(1.45, 1.2, .8), sunny), open);
    tone += vLamps * (saturate(vPlace.w) * (.3 + .5 * open + .5 * sunny));
    return vec4(throughAir(mix(vLeaf, vMark, texel.b) * sqrt(tone), vAir), saturate(texel.a * 3. - .7));
}

#endif
