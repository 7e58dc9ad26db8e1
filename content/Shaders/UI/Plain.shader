# Self-drawn graphics: vertex colour alone.
shader "Vantor/UI/Plain"
queue 3000
blend alpha
cull off
depthtest always
depthwrite off

#common
#include "Canvas.glsl"

#vertex
void main() { placeVertex(); }

#fragment
void main() { outColor = tint; }
