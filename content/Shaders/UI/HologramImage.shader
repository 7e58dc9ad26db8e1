# A prepared picture as a hologram. _HoloData holds its tone, its edge, its glow and its cover.
shader "Vantor/Y2K Hologram/UI Lite"
queue 3000
blend premultiplied
cull off
depthtest always
depthwrite off
texture _HoloData clear

#common
#include "Hologram.glsl"

#vertex
void main() { placeHologram(); }

#fragment
void main()
{
    vec4 data = texture(_HoloData, uv.xy, -.5);
    outColor = hologram(data.a, data.r, data.g, data.b);
}
