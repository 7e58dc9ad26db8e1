# The road: wheel tracks, islands of older asphalt, grain, rubber in the corners, and puddles in the rain.
shader "Vantor/World/Asphalt"
tag Broad always
tag KeepsShape always
tag VantorHeadlightFamily Road
keywords VANTOR_SUNSET
queue 2010
color _BaseColor #686D79
color _GravelColor #96948A
color _VergeColor #52834C
float _HalfWidth 3.5

#common
#include "Flat.glsl"
#include "Wet.glsl"

uniform sampler2D _VantorRoadGrit;
uniform float _VantorRush;              // how far speed has drawn the grain out into streaks
uniform vec4 _VantorTunnelLamps;        // metres along the road of one lamp, and between lamps

varying vec2 vPlace;        // metres across and along
varying vec2 vToEdges;      // metres to the left and the right edge
varying vec3 vState;        // how much of a corner this is, how wet, and how flat the view of it
varying float vLamp;        // along the road, in spaces between a tunnel's lamps
varying vec4 vSlides;       // for two sliding cars: metres from the middle of each, and how wide its marks are

#vertex
// A car's way wanders over the road, and its marks come and go.
vec2 slide(float phase, float pace)
{
    float turn = vPlace.y * pace + phase;
    return vec2(vPlace.x - 1.9 * sin(turn), 2.2 * sin(turn * 1.7 + phase) - .8);
}
void main()
{
    placeFlat();
    vPlace = vec2((aUv0.x - .5) * 2. * _HalfWidth, aUv1.y);
    vToEdges = vec2(aUv0.x - aUv3.x, aUv3.y - aUv0.x) * 2. * _HalfWidth;
    vState = vec3(aUv1.x * aUv1.x, 0., saturate(1. + 1.5 * dot(normalize(vPoint - uCameraPosition), vNormal)));
    vLamp = (aUv1.y - _VantorTunnelLamps.x) / max(_VantorTunnelLamps.y, 1.) + .5;
    vSlides = vec4(slide(0., .043), slide(2.4, .031));
#ifdef VANTOR_WET
    vState.y = wetSurface(aUv1.y);
#endif
}

#fragment
float rubber(vec2 slide, float ragged, float pixel) { return lineCover(abs(slide.x) - .74, .1 * saturate(slide.y + ragged), pixel); }

// Pale stones and dark hollows.
float specksOf(vec4 grit) { return saturate(grit.g * 16. - 11.9) * .13 - saturate(grit.b * 16. - 11.7) * .11; }

// Dry asphalt takes on the sky where it is seen at a flat angle, and burns towards a low sun, most where tyres have polished it.
vec3 withSheen(vec3 colour, float polish, float grain, float open)
{
    float grazing = vState.z;
    colour = mix(colour, _VantorSky[3].rgb, open * grazing * grazing * grazing * (.13 + .04 * polish));
#ifdef VANTOR_SUNSET
    vec2 view = vPoint.xz - uCameraPosition.xz;
    float away = length(view), sunward = dot(view, _VantorKey.xz) * inversesqrt(dot(_VantorKey.xz, _VantorKey.xz)) / away;
    // Close to a low lens the light would end in a ragged stain.
    float burning = saturate(sunward * 14. - 13.) * grazing * saturate(away * .06 - .4);
    float glare = steps(burning * burning * (.76 + .2 * grain + .08 * polish), 6.);
    colour += mix(_VantorSky[2].rgb, _VantorSky[3].rgb, glare) * (open * glare * .6);
#endif
    return colour;
}

// Pools of light under a tunnel's lamps, which sweep by.
float tunnelPools()
{
    float nearLamp = 1. - 2. * abs(fract(vLamp) - .5);
    return mix(1., .66 + .66 * softSteps(nearLamp * nearLamp, 5., .6), vTunnel);
}

// Water drawn into long threads, few of them bright, for which a second reading of the grain would cost too much.
float threads()
{
    float lane = vPlace.x * 8.7, chance = fract(floor(lane) * .7548777);
    float along = abs(fract(vPlace.y * (.03 + .02 * chance) + chance * 7.) - .5) * 2., across = 1. - abs(fract(lane) * 2. - 1.);
    return saturate(along * 2. - .9) * across * chance * chance * saturate(gl_FragCoord.w * 8. - .5);
}

void main()
{
    vec4 wear = noiseAt(vPlace * vec2(.11, .012));
    float pixel = fwidth(vPlace.x) + 1e-4, toEdge = min(vToEdges.x, vToEdges.y);
    float polish = cut(.2 + .4 * wear.r, abs(abs(abs(vPlace.x) - 1.65) - .7));
    float tone = 1. - .06 * polish + .045 * cut(wear.g, .62) - .14 * cut(wear.a * .5 - .08, toEdge);
    tone -= .17 * vState.x * max(rubber(vSlides.xy, wear.a, pixel), .7 * rubber(vSlides.zw, wear.a, pixel));

    // The grain is drawn out along the road, so that it streams past instead of sparkling.
    vec4 grit = texture(_VantorRoadGrit, vPlace * vec2(.37, .17));
    float specks = specksOf(grit);
#ifndef VANTOR_WET
    vec4 streaks = texture(_VantorRoadGrit, vPlace * vec2(.47, .011));
    specks = mix(specks, 2.4 * specksOf(streaks) + (streaks.a - .5) * .3 + (streaks.r - .5) * .3, _VantorRush);
#endif
    tone += (grit.r - .5) * .045 + specks * (1. - .7 * polish);
    tone *= tunnelPools();
    // Beyond its edge the road crumbles into gravel, and under the open sky grass creeps in over that.
    float outward = (grit.a - .5) * .7 + (grit.r - .5) * .12 - toEdge;
    vec3 colour =
        mix(_BaseColor.rgb, mix(_GravelColor.rgb, _VergeColor.rgb, cut(outward + (wear.b - .5) * .8 - vTunnel, .5)), cut(outward, .14)) * tone;
    float shade = shadeAt(vPoint);

#ifdef VANTOR_WET
    float puddle = softCut(wear.b * .6 + grit.a * .4 + .04 * polish + .1 * saturate(1.2 - toEdge), .59);

    // Ripples across the road, which the grain bends and which fade before they are finer than the picture. Near ones are calmer, or they
    // would tear a lamp's streak into scribbles. Two rows run through each other, since one alone gives the streak the teeth of a comb.
    // Noise would cost twice as much.
    vec2 ripples = fract(vPlace.y * vec2(3.7, 2.9) + vPlace.x * vec2(.35, .2) + grit.a * vec2(3.4, 2.9) + uTime.x * .4) - .5;
    ripples *= .5 - abs(ripples);
    vec2 tremble = ripples * (min(saturate(gl_FragCoord.w * 20. - .6), max(.24, 1.25 - 6. * gl_FragCoord.w))
        * mix(.34, .11, puddle) * (.3 + 1.4 * wear.b));
    vec4 mirror = mirrorAt(vPoint, vNormal + vec3(tremble.x + tremble.y, 0., tremble.x - tremble.y));
    colour = litRoad(colour * mix(1., mix(.84, .7, puddle), vState.y), shade, .42) + _VantorRainWet.rgb * (vState.y * mirror.a);
    // A dark sky in a puddle must not put out the lamplight that lies on it.
    colour = mix(colour, max(mirror.rgb, colour * .85), mix(.42 * mirror.a, .2 + .7 * mirror.a, puddle) * vState.y);
    colour += (.22 * _VantorSky[3].rgb + .05) * (_VantorRush * vState.y * threads());
#else
    colour = withSheen(litRoad(colour, shade, .42), polish, grit.a, (1. - shade) * (1. - vTunnel));
#endif
    outColor = vec4(throughAir(colour, vAir), 1.);
}
