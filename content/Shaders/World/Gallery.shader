# A rock shed. A face's uv names its kind as a cell of a 4 x 4 grid, counted from the top left; red is its baked shade.
# The lowest row of cells holds the name plates.
shader "Vantor/World/Gallery"
tag KeepsShape always
tag VantorHeadlightFamily Wall
texture _Plates black
color _Weathered #A7A59B
color _Pale #C6C4B9
color _Stained #96958D
color _Moss #6C8557
color _Dark #6C7074
color _Housing #4A5058
color _Lens #FFE2A8
color _Hazard #F2B632
color _Cap #5A9450
color _Shrub #69994A
color _Plate #24528C
color _Shade .5 .56 .7
float _LitLens 0            # as far as night has come

#common
#include "Surface.glsl"

flat varying vec4 vColour;  // alpha: 0 plain, 1 hazard stripes, 2 a name plate, 3 a rib under the roof, 4 a shrub
varying vec2 vPlate;

#vertex
void main()
{
    placeSurface();
    int cell = int(aUv0.x * 4.) + 4 * int((1. - aUv0.y) * 4.);
    vec4 kinds[13] = vec4[](_Weathered, _Pale, _Stained, _Moss, _Dark, _Housing, _Lens, _Hazard, _Dark, _Cap, _Shrub, _Plate, _Plate);
    vColour = vec4(kinds[clamp(cell, 0, 12)].rgb * mix(vec3(1.), _Shade.rgb, aColor.r), cell == 7 ? 1. : cell > 11 ? 2. : cell == 10 ? 4. : 0.);
    if (abs(aColor.r - .67) < .015)
    {
        // The road throws some light up, so that ribs stand out from the roof whichever way the sun stands.
        vColour = vec4(vColour.rgb * (aNormal.y < -.9 ? 1.1 : 1.26), 3.);
    }
    vPlate = aUv0.xy * vec2(1., 4.);
}

#fragment
void main()
{
    float along = vPoint.x + vPoint.z;
    float stripe = cut(abs(fract((along + vPoint.y) * 1.4) - .5), .25) * (vColour.a == 1. ? 1. : 0.);
    bool shrub = vColour.a == 4.;
    // A shrub's leaves are laid on from where each of its sides looks: seen askew they would be drawn out to stripes.
    vec3 side = abs(vNormal);
    vec2 leaves = side.y > .6 ? vPoint.xz : side.x > side.z ? vPoint.zy : vPoint.xy;
    vec4 noise = noiseAt(shrub ? leaves * .5 : vec2(along * .09, vPoint.y * .02));
    float stain = cut(noise.r, .58) * (1. - abs(vNormal.y)) * (vColour.a == 3. || shrub ? 0. : 1.);
    vec3 colour = vColour.rgb * (1. - .8 * stripe) * (1. - .09 * stain);
    // Seams of the boards that it was cast in.
    float upright = 1. - abs(vNormal.y), course = upright > .5 ? vPoint.y * 1.1 : along * .62;
    colour *= 1. - .13 * lineCover(fract(course) - .5, .018, fwidth(course) + 1e-4) * (vColour.a == 0. ? 1. : 0.);
    if (vColour.a == 2.) colour = mix(vColour.rgb, vec3(1.), cut(texture(_Plates, vPlate).r, .5));
    // Leaves that face every way, where six flat sides would make a crystal.
    if (shrub) colour = leafColour(colour) * mix(.72, mix(1., 1.22, cut(noise.a, .57)), cut(noise.a, .45));
    vec3 seen = litShape(colour, shrub ? normalize(_VantorKey.xyz + vec3(0., .3, 0.) + .4 * vNormal + (noise.rgb - .5)) : vNormal);
    outColor = vec4(throughAir(mix(seen, vColour.rgb, _LitLens * _VantorMood.z), vAir), 1.);
}
