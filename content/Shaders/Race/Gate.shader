# A race gate's banner: a dark pane with cut ends, bright rims, running chevrons and the word. Layer 1 is the glow behind it,
# which only adds light. Sizes are in metres, times in game seconds.
shader "Vantor/Hologram Gate"
queue 3000
blend premultiplied
cull off
depthwrite off
texture _LabelAtlas black
texture _NoiseTex grey
color _Tint .035 .6 1
vector _LabelRect 0 0 1 1
vector _BannerSize 8.5 1.45 0 0
vector _LabelSize 5.5 2.75 0 0
float _Intensity 2.45
float _PanelOpacity .34
float _LabelOpacity 1
float _BorderOpacity .95
float _GrainStrength .11
float _ScanlineStrength .2
float _FlickerStrength .018
float _HaloOpacity .58
float _SweepStrength .85
float _SweepInterval 3.4
float _ChevronOpacity .75
float _GlitchStrength .6
float _LayerMode 0
float _AppearStart -100
float _PulseStart -100

#common
#include "Shaders/Lighting.glsl"

varying vec2 vPlace;
varying float vClearAir;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    vPlace = (aUv0.xy - .5) * _BannerSize.xy;
    // The word reads from either side.
    if (dot(point - uCameraPosition, worldDirection(vec3(0., 0., 1.))) < 0.) vPlace.x = -vPlace.x;
    vClearAir = 1. - .6 * airAt(point).a;
    gl_Position = clipPoint(point);
}

#fragment
// Metres inside a pane whose corners are cut.
float insidePane(vec2 place, vec2 reach)
{
    vec2 room = reach - abs(place);
    return min(min(room.x, room.y), (room.x + room.y - reach.y * .5) * .7071);
}

void main()
{
    float now = uTime.x;
    float open = smoothstep(0., .45, now - _AppearStart);
    float pulse = exp(-3.5 * max(now - _PulseStart, 0.));
    float strength = _Tint.a * vClearAir * (1. - _FlickerStrength * (1. + sin(now * 47.)));
    vec3 light = _Tint.rgb * _Intensity * .42;
    vec2 reach = _BannerSize.xy * .5 * vec2(mix(.88, 1., open), 1.);

    if (_LayerMode > .5)
    {
        float glow = saturate(insidePane(vPlace, reach) / (reach.y * .2));
        float rim = 1. - smoothstep(.15, .6, insidePane(vPlace, reach) / reach.y);
        outColor = vec4(light * glow * glow * (rim + pulse * .4) * _HaloOpacity * strength, 0.);
        return;
    }

    // Now and then, and while it opens, a few rows slip sideways.
    vec2 slip = textureLod(_NoiseTex, vec2(floor(now * 14.) * .137, floor(vPlace.y * 6.) * .31), 0.).rg;
    float glitching = max(.5 * step(fract(now * .23), .025), .6 * (1. - open));
    vec2 place = vPlace + vec2((slip.x - .5) * step(.5, slip.y) * glitching * _GlitchStrength, 0.);

    float inside = insidePane(vPlace, reach);
    float pane = cut(inside, .01);
    float border = pane * (1. - cut(inside, .075));

    vec2 cell = place / _LabelSize.xy + .5;
    float letters = texture(_LabelAtlas, _LabelRect.xy + clamp(cell, .01, .99) * _LabelRect.zw).r;
    float word = cut(letters, .49) * pane * _LabelOpacity;

    float beyondWord = abs(place.x) - _LabelSize.x * .48;
    float arrow = abs(fract((beyondWord - abs(place.y) * .7) / .52 + now * .9) - .5);
    float chevrons = cut(arrow, .29) * cut(inside, .3) * smoothstep(0., .35, beyondWord) * _ChevronOpacity;

    float sweepAt = (fract(now / _SweepInterval) * 3. - .75) * _BannerSize.x - reach.x;
    float sweep = saturate(1. - abs(place.x - place.y * .35 - sweepAt) / .7) * _SweepStrength;
    float rows = vPlace.y * 11. + now * 1.5;
    float scan = (abs(fract(rows) - .5) * 4. - 1.) * saturate(1. - 2.5 * fwidth(rows)) * _ScanlineStrength;
    float grain = (texture(_NoiseTex, vPlace * .35 + floor(now * 12.) * .37).r - .5) * _GrainStrength;

    float cover = pane * _PanelOpacity;
    vec3 colour = (vec3(.01, .035, .09) + light * (.13 + .1 * vPlace.y / reach.y + .3 * scan + grain + .3 * sweep * sweep + .3 * pulse)) * cover;
    colour += light * letters * letters * pane * .9 * _LabelOpacity;
    float lines = max(border * _BorderOpacity, chevrons);
    colour = mix(colour, light + .18 + .5 * pulse, lines);
    colour = mix(colour, mix(vec3(1.), light, .14) * (1. + .35 * scan), word);
    outColor = vec4(colour, max(cover, max(lines, word))) * strength;
}
