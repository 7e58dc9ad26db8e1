# Car paint. uv.x is the panel of a vertex, uv.y the line of light (1) or the shade in a duct (-1); a vertex colour with alpha is a stripe.
shader "Vantor/Vehicle/Body"
tag KeepsShape "except _BS_FOUR"
queue 2490
keywords _PAINTTYPE_METALLIC _PAINTTYPE_MATTE _PAINTTYPE_PEARL _PAINTTYPE_CANDY
keywords _PAINTTYPE_COLORSHIFT _PAINTTYPE_CHROME _PAINT_PATTERN _PAINT_MIXED
keywords _VEHICLE_WEAR_ON
color _BaseColor #E8342A
float _PaintType 0
float _Smoothness .9
float _Metallic 0
float _MatteReflectionStrength .2
float _FlakeStrength .4
float _FlakeDensity .5
float _FlakeTiles 4
color _PearlColor #FFFFFF
float _PearlStrength .5
float _CandyDepth .7
float _CandyCoatStrength .8
color _ColorShiftColor #24B8FF
float _ColorShiftStrength .8
float _GraphicChromeStrength 1
float _GraphicChromeLowLightFloor .2
float _GraphicChromeLightResponse 1
float _PatternLayer 0
float _PatternShadow .3
float _PatternFlip .8
float _PatternTiles 8
float _PatternLift .04
float _PaintElements 0
vector _ElementColor[8]
vector _ElementFinishA[8]
vector _ElementFinishB[8]
color _StockHood 0 0 0 0
color _StockRoof 0 0 0 0
color _StockTrunk 0 0 0 0
color _StockSill 0 0 0 0
color _StockFrontBumper 0 0 0 0
color _StockRearBumper 0 0 0 0
float _FakeHeadlightBounceStrength .5
float _Repainted 0          # a bit for each panel that has lost its stripes
vector _DirtBySide 0 0 0 0
vector _ScratchesBySide 0 0 0 0
vector _RustBySide 0 0 0 0
float _DirtTop 0
float _ScratchesTop 0
float _RustTop 0
float _WearPatternSeed 17
texture _WearMask grey
texture _WearDetail grey
vector _WearToCar0 1 0 0 0
vector _WearToCar1 0 1 0 0
vector _WearToCar2 0 0 1 0
vector _WearCarSize 1 1 1 1
float _GhostFade 0
keywords _BS_FOUR
float _BSEnabled 0
vector _BSControls[64]

#common
#include "Shaders/Vehicle/Vehicle.glsl"
#include "Shaders/Vehicle/Paint.glsl"
#include "Shaders/Vehicle/Wear.glsl"

varying vec4 paint;     // the colour, and the line of light

#if defined(_PAINT_MIXED)
flat varying int panel;
#define FINISH int(_ElementFinishA[panel].x), _ElementFinishA[panel], _ElementFinishB[panel]
#elif defined(_PAINTTYPE_METALLIC)
#define FINISH METALLIC, vec4(0., _Metallic, _Smoothness, _FlakeStrength), vec4(_FlakeTiles, 0., 0., _FlakeDensity)
#elif defined(_PAINTTYPE_MATTE)
#define FINISH MATTE, vec4(0.), vec4(_MatteReflectionStrength)
#elif defined(_PAINTTYPE_PEARL)
#define FINISH PEARL, vec4(_PearlStrength), vec4(_PearlColor.rgb, _FlakeStrength)
#elif defined(_PAINTTYPE_CANDY)
#define FINISH CANDY, vec4(_CandyDepth), vec4(_FlakeStrength, _FlakeTiles, _FlakeDensity, _CandyCoatStrength)
#elif defined(_PAINTTYPE_COLORSHIFT)
#define FINISH COLOUR_SHIFT, vec4(_ColorShiftStrength), _ColorShiftColor
#elif defined(_PAINTTYPE_CHROME)
#define FINISH CHROME, vec4(_GraphicChromeStrength), vec4(_GraphicChromeLowLightFloor, 0., 0., _GraphicChromeLightResponse)
#elif defined(_PAINT_PATTERN)
#define FINISH PATTERN, vec4(0., _Metallic, _Smoothness, _PatternLayer), vec4(_PatternFlip, _PatternTiles, _PatternLift, _PatternShadow)
#else
#define PLAIN
#define FINISH GLOSS, vec4(0.), vec4(0.)
#endif

#ifndef PLAIN
varying vec3 place;
#endif

#vertex
void main()
{
    int slot = int(aUv0.x + .5);
    vec3 colour = _PaintElements > .5 && _ElementColor[slot].w > .5 ? _ElementColor[slot].rgb : _BaseColor.rgb;
    colour = mix(colour, aColor.rgb, aColor.a * float(1 - (int(_Repainted) >> slot & 1)));
    paint = vec4(colour * (1. + .6 * min(aUv0.y, 0.)), max(aUv0.y, 0.));
#ifdef _PAINT_MIXED
    panel = slot;
#endif
#ifndef PLAIN
    place = aPosition;
#endif
    placeWear();
    float nose = saturate(aPosition.z - 1.2) * saturate(aNormal.z + .3);
    placeAndLight(vec3(.5, .44, .33) * (nose * _FakeHeadlightBounceStrength * _VantorMood.z));
}

#fragment
void main()
{
#ifdef PLAIN
    vec3 place = vec3(0.);
#endif
    Facing f = facing();
    outColor = worn(painted(paint.rgb, FINISH, f, place, saturate(paint.a)), f);
    dissolve();
}
