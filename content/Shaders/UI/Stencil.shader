# Marks the pixels of a clipping shape.
shader "Vantor/UI/Stencil"
queue 3000
blend alpha
cull off
depthtest always
depthwrite off
colorwrite off
texture _MainTex white

#common
#include "Canvas.glsl"

#vertex
void main() { placeVertex(); }

#fragment
void main()
{
    if (texture(_MainTex, uv.xy).a < .5) discard;
    outColor = tint;
}
