# Letters from a distance field, with an edge one pixel wide at any size. uv.z thickens them.
shader "Vantor/UI/Text"
queue 3000
blend alpha
cull off
depthtest always
depthwrite off
texture _MainTex white
float _GradientScale 16
float _TextureWidth 1024

#common
#include "Canvas.glsl"

#vertex
void main() { placeVertex(); }

#fragment
void main()
{
    float texelsPerPixel = sqrt(abs(dFdx(uv.x) * dFdy(uv.y) - dFdx(uv.y) * dFdy(uv.x))) * _TextureWidth;
    float texelsInside = (texture(_MainTex, uv.xy).r - .5 + uv.z) * _GradientScale;
    outColor = vec4(tint.rgb, tint.a * clamp(texelsInside / texelsPerPixel + .5, 0., 1.));
}
