# The sun or the moon in flat rings of glow. The card is laid into the picture's plane, so the disc stays round at any field of view.
shader "Vantor/Sky/Disc"
queue 2472
blend alpha
cull off
depthwrite off
color _Core #FFF8E0
color _Glow #FFF4D0
float _Size .16         # the disc's share of the card
float _Rings .4         # the glow's opacity beside the disc
float _Seas 0           # how dark the moon's seas are

#common
#include "Sky.glsl"

varying vec2 vCorner;

#vertex
void main()
{
    float reach = distance(aPosition, aNormal) * .7071 * saturate(dot(normalize(aNormal), uCameraForward));
    vCorner = aUv0.xy * 2. - 1.;
    gl_Position = skyPoint(aNormal + (uCameraRight * vCorner.x + uCameraUp * vCorner.y) * reach);
}

#fragment
void main()
{
    float radius = length(vCorner), disc = cut(_Size, radius);
    float glow = steps(1.19 - sqrt(saturate((radius - _Size) / (1. - _Size))), 5.);
    vec3 core = _Core.rgb;
    if (_Seas > 0.) core *= 1. - _Seas * vec3(1.15, 1., .8) * cut(textureLod(_VantorGradientFbm, vCorner * .1 / _Size + .3, 1.).r, .52);
    outColor = vec4(mix(_Glow.rgb, core, disc), max(disc, _Rings * glow * (.35 + .65 * glow)));
}
