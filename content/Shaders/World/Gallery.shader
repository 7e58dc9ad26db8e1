# A rock shed. A face's uv names its kind as a cell of a 4 x 4 grid, counted from the top left; red is its baked shade.
shader "Vantor/World/Gallery"
tag VantorHeadlightFamily Wall
color _Weathered #A7A59B
color _Pale #C6C4B9
color _Stained #8C8C86
color _Moss #6C8557
color _Dark #5C6068
color _Hazard #F2B632
color _Shrub #44784A
color _Plate #2F4A66

#common
#include "Surface.glsl"

flat varying vec4 vColour;  // alpha: 1 on hazard stripes

#vertex
void main()
{
    placeSurface();
    int cell = int(aUv0.x * 4.) + 4 * int((1. - aUv0.y) * 4.);
    vec4 kinds[12] = vec4[](_Weathered, _Pale, _Stained, _Moss, _Dark, _Dark, _Pale, _Hazard, _Dark, _Pale, _Shrub, _Plate);
    vColour = vec4(kinds[clamp(cell, 0, 11)].rgb * mix(vec3(.45, .5, .62), vec3(1.), aColor.r), cell == 7 ? 1. : 0.);
}

#fragment
void main()
{
    float along = vPoint.x + vPoint.z;
    float stripe = cut(abs(fract((along + vPoint.y) * 1.4) - .5), .25) * vColour.a;
    float stain = cut(noiseAt(vec2(along * .09, vPoint.y * .02)).r, .58);
    outColor = vec4(throughAir(litShape(vColour.rgb * (1. - .8 * stripe) * (1. - .09 * stain), normalize(vNormal)), vAir), 1.);
}
