# Far mountains: a lit and a shaded flank that part along a wandering spur, gullies, snow on a volcano, and mist rising in steps.
shader "Vantor/Sky/Ridges"
tag RoundEye always
queue 2474
cull off
depthwrite off
color _Far #A9CBE2
color _Near #86B2CC
color _Shade .93 .95 .98
color _Lit #E8F4F0
color _Snow #F4FAFF
float _Relief .14

#common
#include "Sky.glsl"

uniform vec4 _VantorZoneRidge;      // a fog zone's shade, and its weight

varying vec3 vPlace;                // degrees beside and below the peak, and above the horizon
flat varying vec4 vPeak;            // its seed, the light's side, snow, where the mist ends
flat varying vec3 vColour;

#vertex
void main()
{
    float heading = atan(aPosition.x, aPosition.z) - radians(aUv0.x);
    float side = dot(vec2(cos(heading), -sin(heading)), _VantorKey.xz) < 0. ? -1. : 1.;
    vPlace = aUv0.xyz;
    vPeak = vec4(aUv0.w, side, aColor.g, mix(3.2, -.2, aColor.r));
    vColour = mix(_Far.rgb, _Near.rgb, aColor.r) * mix(vec3(1.), _VantorZoneRidge.rgb, _VantorZoneRidge.a);
    gl_Position = skyPoint(aPosition);
}

#fragment
void main()
{
    // The noise fans out from the peak, as water runs off it.
    vec4 noise = noiseAt(vec2(vPlace.x / (vPlace.y + 2.5) * .2 + vPeak.x, vPlace.y * .017 + vPeak.x * 7.));
    float lit = cut(vPlace.x * vPeak.y + (noise.r - .5) * vPlace.y * 9., 0.);
    float snow = vPeak.z * cut(2.6 + (noise.a - .5) * 4., vPlace.y);
    vec3 colour = mix(vColour, _Snow.rgb, snow * .8);
    colour = mix(colour * _Shade.rgb, mix(colour, _Lit.rgb, _Relief), lit);
    float mist = steps(saturate((vPeak.w - vPlace.z) / (vPeak.w + 4.4)), 7.);
    outColor = vec4(mix(colour, _VantorFogLowColor.rgb, mist), 1.);
}
