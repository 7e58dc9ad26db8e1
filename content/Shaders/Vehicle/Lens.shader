# A lamp's lens, drawn in its light chart from the masks and signals that CarLightController sends.
shader "Vantor/Vehicle/Lens"
tag KeepsShape "except _BS_FOUR"
queue 2490
keywords LIGHT_WEAVE
texture _ZoneMask black
vector _ZoneMask_TexelSize 1 1 1 1
vector _ZoneColors[8]
vector _ZoneEmissions[8]
texture _EmissionMask clear
texture _LegacyEmissionMask0 clear
texture _LegacyEmissionMask1 clear
float _EmissionAtlasEnabled 1
vector _GlowShapeEmissions[8]
color _LensTint .92 .97 1 1
color _LensUnlitTint 1 1 1 1
float _LensUnlitOpacity 1
float _LensEdgeThickness .005
float _LensEdgeDarkness .75
float _LensEdgeRange .05
float _LensEdgeFalloff .008
float _Smoothness .96
float _Pattern 0
float _PatternScale 18
float _PatternStrength .22
vector _LightChartSize 1 1 0 0
texture _LWAtlas black
vector _LWGrid 0 0 1 1
vector _LWPlacement 0 0 1 1
vector _LWFrame 0 0 0 0
vector _LWFrameSize 1 1 1 1
vector _LWColor 0 0 0 0
vector _LWLevels 0 0 0 0
float _GhostFade 0
keywords _BS_FOUR
float _BSEnabled 0
vector _BSControls[64]

#common
#include "Shaders/Vehicle/Vehicle.glsl"
varying vec2 chart;

#vertex
void main()
{
    chart = aUv0.xy;
    placeAndLight(vec3(0.));
}

#fragment
#define WEIGH(low, high, list) (mat4(list[0], list[1], list[2], list[3]) * low + mat4(list[4], list[5], list[6], list[7]) * high).rgb

// The moulding of the glass, from -1 to 1: rings, squares, level ribs, upright ribs, diamonds or a honeycomb.
float moulding(vec2 metres)
{
    vec2 cell = metres * _PatternScale, wave = abs(fract(cell) - .5) * 4. - 1.;
    float rings = abs(fract(length(cell - _LightChartSize.xy * _PatternScale * .5)) - .5) * 4. - 1.;
    float diamonds = abs(wave.x + wave.y) - 1.;
    float squares = -max(wave.x, wave.y);
    float value = _Pattern < 1.5 ? rings : _Pattern < 2.5 ? squares : _Pattern < 3.5 ? wave.y : _Pattern < 4.5 ? wave.x : diamonds;
    return _Pattern < .5 ? 0. : value * saturate(1.5 - 3. * length(fwidth(cell)));
}

#ifdef LIGHT_WEAVE
// How brightly the diode under this pixel burns in a light animation. The brake lights them all.
float woven()
{
    vec2 cell = ((chart - _LWGrid.xy) / _LWGrid.zw - _LWPlacement.xy) / _LWPlacement.z;
    bool inPicture = all(greaterThanEqual(cell, vec2(0.))) && all(lessThan(cell, _LWFrameSize.xy));
    float lit = inPicture ? textureLod(_LWAtlas, _LWFrame.xy + (floor(cell) + .5) * _LWFrame.zw, 0.).r : 0.;
    float level = mix(mix(inPicture ? _LWLevels.x : _LWLevels.y, .45, _LWLevels.z), 1., lit);
    float diode = 1. - smoothstep(.38, .56, length(fract(cell) - .5));
    return level * mix(diode, .9, saturate(2.5 * length(fwidth(cell)) - .3));
}
#endif

void main()
{
    vec2 metres = chart * _LightChartSize.xy;

    // The masks' tiles lie on top of each other: keep off their borders, and out of the mip levels in which they run together.
    vec2 texels = chart * _ZoneMask_TexelSize.zw * vec2(1., 1. / 3.);
    float level = clamp(log2(max(length(dFdx(texels)), length(dFdy(texels)))) - .3, 0., 3.);
    float margin = 1.5 * exp2(floor(level + .5)) * _ZoneMask_TexelSize.y;
    vec2 uv = vec2(chart.x, clamp(chart.y, margin, 1. - margin));
    vec4 zonesLow = textureLod(_ZoneMask, vec2(uv.x, uv.y / 3.), level);
    vec4 zonesHigh = textureLod(_ZoneMask, vec2(uv.x, (uv.y + 1.) / 3.), level);
    vec2 form = textureLod(_ZoneMask, vec2(uv.x, (uv.y + 2.) / 3.), level).rg;
    vec4 glowsLow, glowsHigh;
    if (_EmissionAtlasEnabled > .5)
    {
        glowsLow = textureLod(_EmissionMask, vec2(uv.x, uv.y * .5), level);
        glowsHigh = textureLod(_EmissionMask, vec2(uv.x, uv.y * .5 + .5), level);
    }
    else
    {
        glowsLow = textureLod(_LegacyEmissionMask0, uv, 0.);
        glowsHigh = textureLod(_LegacyEmissionMask1, uv, 0.);
    }

    float moulded = 1. + moulding(metres) * _PatternStrength;
    float rim = 1. - _LensEdgeDarkness * saturate(1. - (form.g * _LensEdgeRange - _LensEdgeThickness * .4) / (_LensEdgeFalloff * .4 + 1e-4));
    vec3 surface = WEIGH(zonesLow, zonesHigh, _ZoneColors) * _LensUnlitTint.rgb * (form.r * 2. * moulded * rim);
    vec3 emitted = WEIGH(zonesLow, zonesHigh, _ZoneEmissions) + WEIGH(glowsLow, glowsHigh, _GlowShapeEmissions);
    emitted *= moulded * rim;
#ifdef LIGHT_WEAVE
    surface = mix(surface, vec3(.03, .03, .045), _LWColor.w);
    emitted *= 1. - _LWColor.w;
#endif

    Facing f = facing();
    float glint = cut(.07, abs(fract((dot(f.aside, uCameraRight) - metres.y * .7) * 1.7) - .5));
    outColor = finished(surface, gleam() * _LensTint.rgb, _Smoothness * (.1 * glint + .1 * saturate(f.n.y)));

    // Bright light burns out towards white, which gives every lamp a hot core. By day the tail lamps barely show.
    float peak = max(max(emitted.r, emitted.b), 1e-4);
    vec3 burning = mix(emitted / peak, vec3(1., .85, .6), .45 * smoothstep(.5, 4., peak));
    burning = mix(burning, vec3(1.), smoothstep(3., 7., emitted.g) * .8);
    float strength = (1. - exp(-1.8 * peak)) * mix(saturate(peak * .22), 1., saturate(_VantorMood.z * 3.));
    outColor.rgb = mix(outColor.rgb, max(outColor.rgb * .5, burning), strength);
#ifdef LIGHT_WEAVE
    float brightest = max(_LWColor.r, max(_LWColor.g, _LWColor.b)) + 1e-4, burn = brightest * woven();
    outColor.rgb += (_LWColor.rgb / brightest + .14 * smoothstep(1.5, 4., burn)) * (1. - exp(-1.2 * burn)) * _LWColor.w;
#endif
    dissolve();
}
