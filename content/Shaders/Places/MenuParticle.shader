# A soft dot: the smoke and the embers behind the menus. Working it out costs less than reading it from a picture.
shader "Vantor/MenuParticle"
queue 3000
blend alpha
cull off
depthwrite off
color _TintColor 1 1 1 1

#common
varying vec2 vCorner;
varying vec4 vColour;

#vertex
void main()
{
    vCorner = aUv0.xy * 2. - 1.;
    vColour = aColor * _TintColor;
    gl_Position = clipPoint(worldPoint(aPosition));
}

#fragment
void main()
{
    float inside = max(1. - dot(vCorner, vCorner), 0.);
    outColor = vec4(vColour.rgb, vColour.a * inside * inside * inside);
}
