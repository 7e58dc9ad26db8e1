# The halo round a car's lamp, in flat rings, with a thin streak across it.
# Instances bring place and size in uv1, colour in uv2 and parameters in uv3; a single quad has them as properties.
shader "Vantor/Effects/Lamp Flare"
queue 3010
blend screen
cull off
depthwrite off
texture _FlareTex black
color _FlareColor 1 1 1
vector _FlareParams 1 0 1 0     # strength, the streak's strength, cosine and sine of its angle
float _HaloIntensity .42
float _HaloFalloff 3.2
float _TextureContribution .16
float _TextureBlackPoint .004
float _TextureResponse .7
float _StreakLengthFalloff 1.25
float _StreakWidthFalloff 8
float _EdgeFadeStart .78
float _EdgeFadeEnd .995
float _DitherStrength .0007

#common
#include "Shaders/Lighting.glsl"

varying vec2 vPlace;
varying vec4 vLight;            // alpha: the streak's strength

#vertex
void main()
{
    bool instanced = aUv1.w > 0.;
    vec4 params = instanced ? aUv3 : _FlareParams;
    vec3 point = instanced ? aUv1.xyz + (uCameraRight * aPosition.x + uCameraUp * aPosition.y) * aUv1.w : worldPoint(aPosition);
    // In daylight only the brightest lamps flare.
    float strength = params.x * mix(.3 * saturate(params.x * 3.), 1., _VantorMood.z) * (1. - .7 * airAt(point).a);
    vLight = vec4((instanced ? aUv2.rgb : _FlareColor.rgb) * strength, params.y);
    vPlace = mat2(params.z, -params.w, params.w, params.z) * aPosition.xy * 2.;
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    float radius = length(vPlace), inward = saturate(1. - radius);
    float halo = _HaloIntensity * pow(mix(inward, steps(inward + .1, 4.), .7), _HaloFalloff);
    float streak = vLight.a * pow(saturate(1. - abs(vPlace.x)), _StreakLengthFalloff) * saturate(1. - abs(vPlace.y) * _StreakWidthFalloff);
    vec4 star = texture(_FlareTex, vPlace * .5 + .5);
    float rays = _TextureContribution * pow(saturate(star.g * star.a - _TextureBlackPoint), _TextureResponse);
    float grain = _DitherStrength * (fract(dot(gl_FragCoord.xy, vec2(.7549, .5698))) - .5);
    float shape = (halo + streak + rays + grain) * (1. - smoothstep(_EdgeFadeStart, _EdgeFadeEnd, radius));
    outColor = vec4(clamp(vLight.rgb * shape, 0., 1.), 0.);
}
