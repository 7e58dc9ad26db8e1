# The blurred copy behind a graphic; its texture holds only the opacity. Where uv.z is 1 it adds its light and covers nothing.
shader "Vantor/UI/Glow"
queue 3000
blend premultiplied
cull off
depthtest always
depthwrite off
texture _MainTex white

#common
#include "Canvas.glsl"

#vertex
void main() { placeVertex(); }

#fragment
void main() { outColor = vec4(tint.rgb, 1. - uv.z) * tint.a * texture(_MainTex, uv.xy).r; }
