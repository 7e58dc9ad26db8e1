# The sky's colours in flat bands. They are measured along the view, not round the dome, and so stay straight.
shader "Vantor/Sky/Gradient"
tag Broad always
queue 2470
cull off
depthwrite off
float _Bands 22
float _Away 0       # how much of the horizon's glow is lost opposite the sun

#common
#include "Sky.glsl"

varying vec3 vView;
flat varying vec3 vAhead;       // the view's level direction, then how far the colours have sunk

#vertex
void main()
{
    vec3 right = levelRight();
    vec2 ahead = vec2(-right.z, right.x);
    vView = aPosition;
    vAhead = vec3(ahead, _Away * (.5 - .5 * dot(ahead, normalize(_VantorKey.xz))));
    gl_Position = skyPoint(aPosition);
}

#fragment
void main()
{
    float rise = vView.y / max(dot(vView.xz, vAhead.xy), .3 * abs(vView.y));
    float height = steps(1.75 * rise / (1. + .62 * abs(rise)), _Bands);
    vec3 sky = skyAt(mix(height + .5 / _Bands, 1., vAhead.z));
    outColor = vec4(mix(sky, _VantorFogLowColor.rgb, saturate(-height * _Bands * .5)), 1.);
}
