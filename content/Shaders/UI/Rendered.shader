# Pictures that a camera has drawn, whose colours are already multiplied by their opacity.
shader "Vantor/UI/Rendered"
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
void main() { outColor = texture(_MainTex, uv.xy) * vec4(tint.rgb * tint.a, tint.a); }
