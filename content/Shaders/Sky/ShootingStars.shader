# Up to three streaks that burn up one after the other.
shader "Vantor/Sky/Shooting Stars"
queue 2475
blend add
cull off
depthwrite off
color _Light #E6F2FF
float _HalfWidth .0016      # radians
vector _StreakStart 0 1 0 0
vector _StreakTravel 1 0 0 1
vector _StreakShape .2 .1 1 0
vector _StreakStagger 0 0 0 0

#common
#include "Sky.glsl"

varying vec3 vStreak;       // from the tail to the head, across, and how bright it burns

#vertex
void main()
{
    float streak = aUv1.x, chance = fract(sin(streak * 78.233 + _StreakShape.w) * 43758.5453);
    float burnt = (uTime.x - _StreakStart.w - streak * _StreakStagger.x * (.7 + .7 * chance)) / _StreakTravel.w;
    float head = _StreakShape.x * min(burnt, 1.1), tail = max(head - _StreakShape.y * smoothstep(0., .5, burnt), 0.);
    float glow = smoothstep(0., .15, burnt) * (1. - smoothstep(.55, 1.15, burnt)) * step(streak, _StreakShape.z - .5);

    vec3 aside = cross(_StreakStart.xyz, _StreakTravel.xyz);
    vec3 start = normalize(_StreakStart.xyz + aside * streak * (.12 + .16 * chance));
    float angle = mix(tail, head, aUv0.x), pixel = 2. * uScreen.w / uViewToClip[1][1];
    vec3 point = start * cos(angle) + _StreakTravel.xyz * sin(angle) + aside * aUv0.y * max(_HalfWidth * (.3 + .7 * aUv0.x), pixel * .8);
    vStreak = vec3(aUv0.xy, glow);
    gl_Position = glow > 0. ? skyPoint(point * 1000.) : vec4(0.);
}

#fragment
void main()
{
    float along = vStreak.x * vStreak.x;
    outColor = vec4(_Light.rgb * (vStreak.z * (along * .8 + pow(vStreak.x, 24.) * .6) * (1. - abs(vStreak.y))), 0.);
}
