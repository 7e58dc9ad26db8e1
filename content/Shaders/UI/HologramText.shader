# Letters from a distance field as a hologram.
shader "Vantor/Y2K Hologram/Text SDF Lite"
queue 3000
blend premultiplied
cull off
depthtest always
depthwrite off
texture _MainTex white

#common
#include "Hologram.glsl"

#vertex
void main() { placeHologram(); }

#fragment
void main()
{
    float inside = texture(_MainTex, uv.xy).r - .5;
    float glow = clamp(1. + inside * 4., 0., 1.);
    outColor = hologram(clamp(inside / max(fwidth(inside), .001) + .5, 0., 1.), .85, 0., glow * glow * .7);
}
