# The plain unlit shader: texture times colour times vertex colour, blended.
shader "Vantor/Sprite"
queue 3000
blend alpha
cull off
depthwrite off
texture _MainTex white
color _Color 1 1 1 1

#common
varying vec2 uv;
varying vec4 tint;

#vertex
void main()
{
    uv = aUv0.xy;
    tint = aColor * _Color;
    gl_Position = clipPoint(worldPoint(aPosition));
}

#fragment
void main() { outColor = texture(_MainTex, uv) * tint; }
