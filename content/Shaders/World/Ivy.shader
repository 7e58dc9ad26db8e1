# Ivy on a wall: leaves cut from noise in three greens, with a ragged outline where it grows out.
shader "Vantor/World/Ivy"
tag KeepsShape always
tag VantorHeadlightFamily Wall
queue 2450
cull off
coverage on
color _BaseColor #4A8246

#common
#include "Surface.glsl"
#include "Shaders/Cutout.glsl"

varying vec4 vLeaves;       // the place in the leaves' pattern, how far out to the tip, and how near a skin's free edge

#vertex
void main()
{
    placeSurface();
    vLeaves = vec4(aUv3.w < .5 ? aUv3.xy / .3 : aUv3.xy, max(0., aUv3.w - 1.), aUv1.x);
}

#fragment
void main()
{
    vec4 leaves = noiseAt(vLeaves.xy * .14), sprigs = noiseAt(vLeaves.xy * .58);
    float growth = leaves.a * .4 + leaves.r * .25 + sprigs.a * .35;
    vec3 colour =
        _BaseColor.rgb * mix(vec3(.66, .74, .8), mix(vec3(1.), vec3(1.26, 1.17, .98), cut(growth + .1 * vLeaves.z, .6)), cut(growth, .45));
    colour *= 1. - .24 * cut(sprigs.r * .6 + sprigs.g * .4, .54);
    // A low sun turns them to wine; with their green alone taken out they would look like bare earth.
    colour = mix(colour, leafColour(colour) + vec3(.1, .02, .04), _VantorLookKind.y);
    // The free edge of a skin hangs down in tongues, and the longest end before the mesh does.
    float tongues = noiseAt(vLeaves.xy * vec2(.06, .015)).a - .5;
    float outline = max(vLeaves.z * .9 - .4, max(vLeaves.w * (1.7 - 2.4 * tongues) - 1.1, vLeaves.w * 4. - 3.));
    outColor = vec4(throughAir(litShape(colour, normalize(vNormal)), vAir), coverOf(mix(leaves.a, sprigs.a, .6), outline));
    if (outColor.a <= 0.) discard;
}
