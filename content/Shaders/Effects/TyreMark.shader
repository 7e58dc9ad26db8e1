# Rubber on the road: a dark band with the grooves of the tread, narrower where the tyre barely slid.
shader "Vantor/Effects/Tyre Mark"
queue 2980
blend alpha
cull off
depthwrite off
offset -3 -6
color _BaseColor #05060A
float _MarkAlpha .35

#common
#include "Shaders/Lighting.glsl"

varying vec3 vMark;     // across from -1 to 1, its strength, and what the air leaves of it

#vertex
void main()
{
    vMark = vec3(aUv0.x * 2. - 1., aColor.a, 1. - airAt(aPosition).a);
    gl_Position = clipPoint(aPosition);
}

#fragment
void main()
{
    float pixel = fwidth(vMark.x) + 1e-4;
    float band = lineCover(vMark.x, .45 + .4 * vMark.y, pixel), grooves = lineCover(abs(vMark.x) - .28, .045, pixel);
    outColor = vec4(_BaseColor.rgb, _MarkAlpha * 1.2 * vMark.y * vMark.z * band * (1. - .5 * grooves));
}
