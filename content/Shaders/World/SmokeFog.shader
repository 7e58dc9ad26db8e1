# Banks of mist: broad, low and flat, in two tones, like a painter's sponge over the valley.
shader "Vantor/World/Smoke Fog"
tag Broad always
keywords _SOFTFADE_ON
queue 2950
blend alpha
cull off
depthwrite off
color _BaseColor 1 1 1 1
float _Density 1
float _CameraFadeNear 1.5
float _CameraFadeFar 22
float _SoftFadeDistance 14
float _SoftFadeEnabled 0
float _DistanceFadeStart 80
float _DistanceFadeEnd 150
float _Flatness .2          # a bank's height as a share of its width
float _Least .07            # air that is clearer than this stays clear

#common
#include "Shaders/Lighting.glsl"

varying vec2 vCorner;
flat varying vec4 vMist;
flat varying vec2 vDrift;
#ifdef _SOFTFADE_ON
uniform sampler2D uDepthTexture;
varying vec2 vPixelDepth;
#endif

#vertex
void main()
{
    vec3 centre = aUv1.xyz, view = centre - uCameraPosition;
    float away = length(view), ahead = dot(view, uCameraForward), size = aUv1.w;
    float present = saturate((away - _CameraFadeNear) / (_CameraFadeFar - _CameraFadeNear))
        * saturate((_DistanceFadeEnd - away) / (_DistanceFadeEnd - _DistanceFadeStart)) * (1. - tunnelAt(uCameraPosition));
    float opacity = aColor.a * max(_BaseColor.a - _Least, 0.) * _Density * present;

    // Mist takes the air's own colour, a little lighter, so it never looks like smoke.
    // Turned with the camera, a bank would sweep across the houses that stand in it.
    vec3 right = normalize(vec3(view.z, 0., -view.x) + vec3(1e-5, 0., 0.));
    vec2 corner = sign(aUv0.xy - .5);
    vec3 point = centre + right * corner.x * size * .5 + vec3(0., (corner.y + .7) * size * .5 * _Flatness, 0.);
    vec3 lamps = min(headlightsAt(centre, vec3(0.), 1., vec4(0.)), .05);
#ifdef VANTOR_STREET_LAMPS
    lamps += _VantorStreetLight.rgb * streetPoolAt(centre) * .16;
#endif
    vec3 colour = sqrt(_VantorFogLowColor.rgb * _VantorFogLowColor.rgb + lamps * .5);
    vMist = vec4(colour * _BaseColor.rgb * aColor.rgb, opacity);
    vCorner = corner;
    vDrift = vec2(aUv0.w * 7.3, aUv0.w * 3.1 + uTime.x * .004);
    gl_Position = opacity > .004 && ahead > -size ? clipPoint(point) : vec4(0.);
#ifdef _SOFTFADE_ON
    vPixelDepth = vec2(dot(point - uCameraPosition, uCameraForward), 0.);
#endif
}

#fragment
void main()
{
    // Tongues reach out of its top and ends, so that no bank shows its card.
    vec4 noise = textureLod(_VantorGradientFbm, vCorner * vec2(.2, .045) + vDrift, 1.);
    float top = min(1. - vCorner.y, min(1., (1. + vCorner.y) * 1.6)), side = 1. - vCorner.x * vCorner.x, inside = top * side;
    float body = min(saturate(inside * side * 1.7) - .95 * (1. - noise.r) + .3 * (noise.a - .5) + .17, inside * 3.);
    float cover = saturate(body * 5.) * .35 + saturate((body - .2) * 5.) * .35 + saturate((body - .4) * 5.) * .3;
#ifdef _SOFTFADE_ON
    float depth = textureLod(uDepthTexture, gl_FragCoord.xy * uScreen.zw, 0.).r * 2. - 1.;
    float behind = 2. * uCameraRange.x * uCameraRange.y / (uCameraRange.y + uCameraRange.x - depth * (uCameraRange.y - uCameraRange.x));
    cover *= mix(1., saturate((behind - vPixelDepth.x) / _SoftFadeDistance), _SoftFadeEnabled);
#endif
    outColor = vec4(vMist.rgb, vMist.a * cover);
}
