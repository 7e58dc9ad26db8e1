# The puff that a backfire leaves: flat smoke from a sheet of drawings, on a plate behind the tailpipe. It rises while the flame still
# burns, so it only catches light: smoke that covered would blot out the fire's white heart.
shader "Vantor/Exhaust CC0 Flipbook Smoke"
queue 3000
blend screen
cull off
depthwrite off
texture _MainMap white
float _Frame 0
float _FrameCount 64
float _Columns 8
float _Rows 8
vector _AtlasSize 512 512 .001953125 .001953125
color _Tint .5 .53 .58
float _Opacity 1
float _Colorize 0               # how much of the tint shows under the hour's light

#common
#include "Shaders/Lighting.glsl"
varying vec2 uv;
varying vec3 tone;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    tone = mix(vec3(.55), _Tint.rgb, .5 + _Colorize) * sqrt(min(_VantorTones[1].rgb + headlightsAt(point, vec3(0.), 1., vec4(0.)), 1.));
    uv = aUv0.xy;
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    float frame = floor(mod(_Frame, _FrameCount));
    vec2 cell = vec2(mod(frame, _Columns), _Rows - 1. - floor(frame / _Columns)), edge = _AtlasSize.zw * _Columns;
    float thick = textureLod(_MainMap, (cell + clamp(uv, edge, 1. - edge)) / vec2(_Columns, _Rows), 0.).r;
    outColor = vec4(tone * (mix(.8, 1.05, cut(thick, .55)) * _Opacity * cut(thick, .22)), 1.);
}
