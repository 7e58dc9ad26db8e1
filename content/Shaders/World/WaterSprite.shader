# Particles of water: a frame of a flipbook, in the light of the sky and of the lamps near it.
shader "Vantor/World/Water Sprite"
queue 3000
blend alpha
cull off
depthwrite off
offset -2 -4
texture _BaseMap white
vector _Flipbook 1 1 0 1        # columns, rows, first frame, frames
float _FrameByRandom 0          # each particle keeps one frame instead of playing them all
float _AlphaFromBrightness 0
float _LampScatter 1
float _OnLens 0                 # drops on the glass stay when the camera drives under a roof

#common
#include "Shaders/Lighting.glsl"

varying vec2 vSheet;
varying vec4 vColour;

#vertex
void main()
{
    float frame = _Flipbook.z + floor(min(mix(aUv0.z, aUv0.w, _FrameByRandom), .999) * _Flipbook.w);
    vSheet = (vec2(mod(frame, _Flipbook.x), _Flipbook.y - 1. - floor(frame / _Flipbook.x)) + aUv0.xy) / _Flipbook.xy;

    vec3 lamps = _VantorStreetLight.rgb * aboveAt(aUv1.xyz).g + min(headlightsAt(aUv1.xyz, vec3(0.), 1., vec4(0.)), 1.);
    vColour = aColor * vec4(sqrt(_VantorTones[2].rgb + lamps * _LampScatter), _OnLens > 0. ? 1. : 1. - tunnelAt(aUv1.xyz));
    gl_Position = clipPoint(aPosition);
}

#fragment
void main()
{
    vec4 texel = texture(_BaseMap, vSheet);
    outColor = vColour * mix(texel, vec4(1., 1., 1., texel.g), _AlphaFromBrightness);
}
