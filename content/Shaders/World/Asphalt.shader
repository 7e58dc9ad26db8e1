# The road: wheel tracks, islands of older asphalt, grain, rubber in the corners, and puddles in the rain.
shader "Vantor/World/Asphalt"
tag VantorHeadlightFamily Road
queue 2010
color _BaseColor #6E7178
float _HalfWidth 3.5

#common
#include "Surface.glsl"
#include "Wet.glsl"

uniform sampler2D _VantorRoadGrit;

varying vec2 vPlace;        // metres across and along
varying vec2 vToEdges;      // metres to the left and the right edge
varying vec2 vState;        // how much of a corner this is, and how wet

#vertex
void main()
{
    placeSurface();
    vPlace = vec2((aUv0.x - .5) * 2. * _HalfWidth, aUv1.y);
    vToEdges = vec2(aUv0.x - aUv3.x, aUv3.y - aUv0.x) * 2. * _HalfWidth;
    vState = vec2(aUv1.x, 0.);
#ifdef VANTOR_WET
    vState.y = wetnessAlong(aUv1.y);
#endif
}

#fragment
// Two black lines that wander over the road and come and go, as a sliding car leaves them.
float rubber(float phase, float pace, float ragged, float pixel)
{
    float turn = vPlace.y * pace + phase;
    float fromTyre = abs(vPlace.x - 1.9 * sin(turn)) - .74;
    return lineCover(fromTyre, .11 * saturate(2.4 * sin(turn * 1.7 + phase) + ragged), pixel);
}

void main()
{
    vec4 wear = noiseAt(vPlace * vec2(.11, .012));
    float pixel = fwidth(vPlace.x) + 1e-4, fromCentre = abs(vPlace.x), toEdge = min(vToEdges.x, vToEdges.y);
    float tone = 1. - .055 * cut(.33 + .2 * wear.r, abs(abs(fromCentre - 1.65) - .7));
    tone += .045 * cut(wear.g, .64) - .13 * cut(wear.a * .5 - .08, toEdge);
    tone -= .2 * vState.x * max(rubber(0., .043, wear.a, pixel), .7 * rubber(2.4, .031, wear.a, pixel));

    vec3 grit = texture(_VantorRoadGrit, vPlace * vec2(.21, .13)).rgb;
    tone += (grit.r - .5) * .1 + grit.g * .09 - grit.b * .1;
    vec3 colour = _BaseColor.rgb * tone;

#ifdef VANTOR_WET
    vec4 hollows = noiseAt(vPlace * vec2(.09, .035));
    float puddle = cut(hollows.r * .75 + hollows.g * .25 + .1 * saturate(1.2 - toEdge), .6);
    vec2 tremble = (noiseAt(vPlace * vec2(.22, .9) + uTime.x * .07).rg - .5) * mix(.11, .035, puddle);
    vec4 mirror = mirrorAt(vPoint, normalize(vNormal + vec3(tremble.x, 0., tremble.y)));
    colour = litRoad(colour * mix(1., mix(.8, .62, puddle), vState.y), 1., .42) + _VantorRainWet.rgb * (vState.y * mirror.a);
    colour = mix(colour, mirror.rgb, mirror.a * mix(.42, .86, puddle) * vState.y);
#else
    colour = litRoad(colour, 1., .42);
#endif
    outColor = vec4(throughAir(colour, vAir), 1.);
}
