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
void main() { outColor = texture(_MainTex, uv.xy) * tint; }
