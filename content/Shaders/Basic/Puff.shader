# A soft round spot for particles that need no picture of their own. With _Glow at 1 it adds light instead of covering.
shader "Vantor/Puff"
queue 3000
blend premultiplied
cull off
depthwrite off
float _Glow 0

#common
varying vec2 fromCentre;
varying vec4 tint;

#vertex
void main()
{
    fromCentre = aUv0.xy * 2. - 1.;
    tint = aColor;
    gl_Position = clipPoint(worldPoint(aPosition));
}

#fragment
void main()
{
    float inside = max(1. - dot(fromCentre, fromCentre), 0.);
    float cover = inside * inside * tint.a;
    outColor = vec4(tint.rgb * cover, cover * (1. - _Glow));
}
