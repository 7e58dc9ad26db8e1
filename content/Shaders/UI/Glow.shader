# The blurred copy behind a graphic; its texture holds only the opacity.
shader "Vantor/UI/Glow"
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
void main() { outColor = vec4(tint.rgb, tint.a * texture(_MainTex, uv.xy).r); }
