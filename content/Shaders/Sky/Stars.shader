# Points of light that twinkle: stars, and with a later queue the towns on the plain. None gets smaller than a pixel, only fainter.
# With ON_LAND they stand in the world, as the hamlets in a valley do.
shader "Vantor/Sky/Stars"
keywords ON_LAND
tag RoundEye "except ON_LAND"
tag KeepsShape always      # but for the spread of a point
queue 2471
blend add
cull off
depthwrite off
float _Brightness 1
float _IsTown 0

#common
#include "Sky.glsl"

uniform float _VantorZoneCityHide, _VantorWindowLight;

varying vec2 vCorner;
flat varying vec3 vLight;

#vertex
void main()
{
#ifdef ON_LAND
    float away = distance(aPosition, uCameraPosition);
#else
    float away = length(aPosition);
#endif
    float pixel = 2. * away * uScreen.w / uViewToClip[1][1], size = max(abs(aUv0.x), pixel * 1.2);
    float twinkle = .78 + .22 * sin(aUv1.x + uTime.y * aUv1.y * 3.);
    vCorner = sign(aUv0.xy);
    vLight = aColor.rgb * twinkle * _Brightness * sqrt(abs(aUv0.x) / size) * (1. - _IsTown * _VantorZoneCityHide);
    vec3 corner = aPosition + (uCameraRight * vCorner.x + uCameraUp * vCorner.y) * size;
#ifdef ON_LAND
    // At night lamps shine through the mist. By dusk they go with the land, or they would hang in the air like sparks.
    vLight *= _VantorWindowLight * (1. - mix(.6, 1., _VantorLookKind.y) * airAt(aPosition).a);
    gl_Position = clipPoint(corner);
#else
    gl_Position = skyPoint(corner);
#endif
}

#fragment
void main() { outColor = vec4(vLight * saturate(1.6 - 1.6 * length(vCorner)), 0.); }
