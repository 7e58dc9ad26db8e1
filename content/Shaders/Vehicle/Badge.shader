# Raised chrome letters. The ramp is what they mirror, from the sky down to the ground. Where u is below 0 they have a dark rim.
# They come after the stickers, which are drawn nearer than they are and would cover them.
shader "Vantor/Vehicle/BadgeLite"
tag LaidOver Body
queue 2940
color _Tint #8D8D8D
texture _RampTex white
color _SpecColor2 #FFFFFF
float _SpecPower 24
float _SpecStrength .85
color _RimColor #FFFFFF
float _RimStrength .45
float _GhostFade 0

#common
#include "Shaders/Vehicle/Vehicle.glsl"
varying float metal;

#vertex
void main()
{
    metal = aUv0.x < 0. ? .05 : 1.;
    placeAndLight(vec3(0.));
}

#fragment
void main()
{
    Facing f = facing();
    vec3 mirrored = texture(_RampTex, vec2(.5 - .5 * f.mirrored.y, .5)).rgb;
    float shine = pow(saturate(f.key), _SpecPower) * _SpecStrength, edge = 1. - f.toViewer;
    vec3 chrome = mirrored * _Tint.rgb * 1.6 + _SpecColor2.rgb * shine + _RimColor.rgb * (edge * edge * _RimStrength);
    // Letters too small to be read melt into a band of metal: their dark rims would turn them into a scribble.
    float small = smoothstep(.0025, .006, length(fwidth(toEye)));
    outColor = vec4(min(chrome, 1.) * mix(metal, .42 + .42 * metal, small) * light + haze.rgb, 1.);
    dissolve();
}
