# A night scene's far hills on a band, with the lights of a town below them.
shader "Vantor/Sky/Skyline"
queue 2474
blend alpha
cull off
depthwrite off
color _Hills #0D2831
color _Lights 1 .62 .25

#common
#include "Sky.glsl"

varying vec2 vPlace;

#vertex
void main()
{
    vPlace = aUv0.xy;
    gl_Position = skyPoint(aPosition);
}

#fragment
void main()
{
    float crest = .5 + .45 * noiseAt(vec2(vPlace.x * 1.5, .3)).r;
    vec4 town = noiseAt(vPlace * vec2(24., 5.));
    float lights = cut(town.a * town.g, .5) * saturate(1. - abs(vPlace.y - .54) * 16.);
    outColor = vec4(_Hills.rgb + _Lights.rgb * lights, cut(crest, vPlace.y));
}
