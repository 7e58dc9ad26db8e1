# Sprites and pictures.
shader "Vantor/UI/Picture"
queue 3000
blend alpha
cull off
depthtest always
depthwrite off
texture _MainTex white

#common
#include "Canvas.glsl"

#vertex
void main() { placeVertex(); }

#fragment
// Blending two mip levels blurs small icons; leaning towards the finer one keeps them crisp.
void main() { outColor = texture(_MainTex, uv.xy, -.6) * tint; }
