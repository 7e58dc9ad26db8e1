# Far rain: fine slanted streaks on a sheet across the view, behind whatever is nearer than the sheet. None falls under a roof.
shader "Vantor/World/Rain Veil"
tag Broad always
queue 3030
blend alpha
cull off
depthwrite off
vector _StreakScale .7 .05 0 0      # the pattern's repeats a metre, across and up
float _Opacity .2
keywords _RAINSHEET                 # a painted sheet in place of the noise
texture _RainSheet
vector _SheetScale .2 .1 0 0

#common
#include "Shaders/Lighting.glsl"

uniform vec4 _VantorRoof[3];            // the nearest tunnel or gallery
uniform vec4 _VantorRainVeil;           // the camera's yaw, how hard it rains, the rain's slant, the camera's pitch
uniform vec4 _VantorRainVeilScroll;
uniform float _VantorRainLightCap;      // 0 is none

varying vec3 vSheet;        // the place in the pattern, and the opacity

#vertex
void main()
{
    float depth = aUv0.x;
    vec2 angles = (aPosition.xy - uViewToClip[2].xy) / vec2(uViewToClip[0][0], uViewToClip[1][1]);
    vec2 metres = (angles + _VantorRainVeil.xw) * depth;
    metres.x += angles.y * depth * _VantorRainVeil.z;
#ifdef _RAINSHEET
    vec2 scale = _SheetScale.xy;
#else
    vec2 scale = _StreakScale.xy;
#endif
    vec3 point = uCameraPosition + (uCameraForward + uCameraRight * angles.x + uCameraUp * angles.y) * depth;
    float opacity = aUv0.z * _Opacity * _VantorRainVeil.y * (1. - within(_VantorRoof, point));
    vSheet = vec3(metres * scale + vec2(0., _VantorRainVeilScroll.y) + aUv0.y, opacity);
    gl_Position = uViewToClip * vec4(angles * depth, depth, 1.);
}

#fragment
void main()
{
#ifdef _RAINSHEET
    float streak = textureLod(_RainSheet, vSheet.xy, 0.).a;
#else
    float streak = saturate((textureLod(_VantorGradientFbm, vSheet.xy, 0.).a - .66) * 8.);
#endif
    vec3 colour = mix(_VantorSky[3].rgb, vec3(1.), .3);
    outColor = vec4(min(colour, _VantorRainLightCap > 0. ? _VantorRainLightCap : 1.), streak * vSheet.z);
}
