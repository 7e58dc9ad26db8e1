# Car windows: dark, the sky in their upper part, and two slanted bars of light, all of which end before the frame. A vertex colour with
# alpha makes a pane opaque. uv.xy is a pane's place in the map of the distances from its frame, and uv.z tells it from other glass.
shader "Vantor/Vehicle/Glass"
tag KeepsShape "except _BS_FOUR"
queue 2960
blend premultiplied
float _GhostFade 0
keywords _BS_FOUR
float _BSEnabled 0
vector _BSControls[64]
texture _EdgeDistanceMap white

#common
#include "Shaders/Vehicle/Vehicle.glsl"
varying vec2 pane;      // the place along the bars' slant, and the opacity
varying vec3 window;

#vertex
void main()
{
    vec3 point = placeAndLight(vec3(0.));
    vec3 fromCar = point - uObjectToWorld[3].xyz;
    window = aUv0.xyz;
    pane = vec2(dot(fromCar, uCameraRight) * .62 - aPosition.y * .7, mix(.83, 1., aColor.a));
#ifdef _VEHICLE_STAGE
    pane.x += .6 * _VantorStageSkyYaw.z;
#endif
}

#fragment
void main()
{
    Facing f = facing();
    float place = fract(pane.x * .75 + .15);
    float bars = cut(.085, abs(place - .4)) + cut(.018, abs(place - .55));
    float edge = 1. - f.toViewer;
    float share = (.07 + .1 * smoothstep(.2, .95, f.mirrored.y) + .22 * edge * edge * edge + .19 * bars) * (1. - .45 * _VantorMood.z);
    vec3 sky = mix(mix(gleam(), _VantorSky[1].rgb, .7 - .4 * bars), vec3(1., .55, .9), .7 * _VantorLookKind.y);
    float clear = 0.;
#ifdef _VEHICLE_STAGE
    // On a stage a pane takes the colours of the room that it mirrors, and lets one see the seats.
    vec3 ray = reflect(-normalize(toEye), f.n);
    vec3 room = textureLod(_VantorStageSkyCube, stageRay(ray), 2.5).rgb;
    sky = mix(room * 1.15, sky, .15 + .6 * bars);
    share += .1 + .12 * edge;
    clear = pane.y < .9 ? .3 : 0.;
#endif
    float shade = window.z * (1. - smoothstep(.45, .65, texture(_EdgeDistanceMap, window.xy).r));
    vec2 overhead = overheadAt(f) * (1. - shade);
    share *= 1. - .8 * max(shade, overhead.x * .9);
    sky = mix(sky, vec3(1., .8, .5), overhead.y);
    share = max(share, .27 * overhead.y);
    float opacity = mix(pane.y - clear, 1., max(share, shade));
    outColor = vec4(finished(vec3(.005, .03, .085), sky, share).rgb - haze.rgb * (1. - opacity), opacity);
    dissolve();
}
