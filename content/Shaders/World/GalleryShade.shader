# The shade of a rock shed on its road, and the patches of sun between its pillars. It doubles or halves what is there.
shader "Vantor/World/Gallery Shade"
queue 2900
blend DstColor SrcColor
depthwrite off
offset -1 -3
color _ShadeColor .56 .62 .76

#common
#include "Shaders/Lighting.glsl"

varying vec3 vFactor;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition);
    float weight = aColor.g * (1. - airAt(point).a) * (1. - .7 * _VantorMood.z);
    vec3 shade = mix(_ShadeColor.rgb, vec3(1.), aColor.r), sun = mix(vec3(1.), 1. / _ShadeColor.rgb, aColor.r * _VantorMood.y);
    vFactor = mix(vec3(1.), mix(shade, sun, aColor.b), weight);
    gl_Position = clipPoint(point);
}

#fragment
void main() { outColor = vec4(.5 * vFactor, 1.); }
