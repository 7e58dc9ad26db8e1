# A tree as one painted card that faces the eye. Every corner stands at the card's centre and its normal holds its offset from there,
# then the shade. The colour is yaw (a half turn mirrors the picture), brightness and coolness; uv1 and uv2 colour leaves and bark.
shader "Vantor/Vegetation Card"
keywords VANTOR_IMPOSTOR_SILHOUETTE
queue 2450
cull off
coverage on
texture _Atlas Foliage/Atlases/Trees
vector _FadeRange 0 0 500 700
float _Sway .012

#common
#include "Leaves.glsl"

#vertex
void main()
{
    const float lampReach = 11.;
    vec3 foot = worldPoint(aPosition) - vec3(0., abs(aNormal.y), 0.), view = foot - uCameraPosition;
    vec3 front = -normalize(vec3(view.x, 0., view.z)), right = vec3(-front.z, 0., front.x) * (aColor.r > .5 ? -1. : 1.);
    float up = aNormal.y + abs(aNormal.y), top = step(0., aNormal.y);

    // Far trees sink into the painted woods of the slope behind them.
    float grown = presence(_FadeRange, length(view));
    float sway = _Sway * aUv1.a * up * sin(uTime.x * 1.1 + foot.x * .13 + foot.z * .09);
    gl_Position = clipPoint(foot + (right * aNormal.x + vec3(sway, up, 0.)) * grown);

    float warmth = (1. - aColor.b) * .16, shade = aNormal.z;
#ifdef VANTOR_IMPOSTOR_SILHOUETTE
    shade -= 2. * step(1.5, shade);
#endif
    vec3 tint = mix(.84, 1.04, aColor.g) * vec3(1. + warmth, 1., 1. - warmth);
    lightCard(aUv1.rgb * tint, aUv2.rgb, right, front, shade * (1.25 - top) - .1 * top);
    vAir = airAt(foot + vec3(0., abs(aNormal.y), 0.));
    vLamps = lampsOnLeaves(foot + vec3(0., 1.5, 0.) + front * 2.);
    vPlace.w = 1.2 - up / lampReach;
}

#fragment
void main()
{
    vec4 texel = texture(_Atlas, vPlace.xy);
    outColor = litLeaves(texel);
    if (texel.a < .4) discard;
}
