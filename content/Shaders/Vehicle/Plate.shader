# A number plate: the blank, and over it the ink of its region. A vertex colour without alpha is the holder.
shader "Vantor/Vehicle/Plate"
queue 2490
texture _BaseMap white
texture _RegionMap clear
color _Ink #16402E
float _GhostFade 0

#common
#include "Shaders/Vehicle/Vehicle.glsl"
varying vec2 uv;
varying vec4 holder;

#vertex
void main()
{
    uv = aUv0.xy;
    holder = aColor;
    placeAndLight(vec3(.12) * _VantorMood.z);

    // Through a long lens the blank would come to lie at one depth with its holder. The figures are nearer still.
    gl_Position.z -= aColor.a * 4e-6 * gl_Position.w;
}

#fragment
void main()
{
    // The pictures have a margin of 16 texels.
    vec2 size = vec2(textureSize(_BaseMap, 0)), place = (uv * (size - 32.) + 16.) / size;
    vec3 face = mix(texture(_BaseMap, place).rgb, _Ink.rgb, texture(_RegionMap, place).a);
    outColor = finished(mix(holder.rgb, face, holder.a) * mix(.85, 1., smoothstep(-.2, .5, facing().key)), vec3(0.), 0.);
    dissolve();
}
