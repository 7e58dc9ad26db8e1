# A plain backdrop for a quad that fills the view: three colours from top to bottom, a glow along the ground, and dark corners.
shader "Vantor/Places/Gradient"
queue 2470
cull off
color _TopColor #050B1C
color _MidColor #0C2444
color _BottomColor #17506C
color _GlowColor #000000
float _GlowHeight .28
float _Vignette .45

#common
varying vec2 vUv;

#vertex
void main()
{
    vUv = aUv0.xy;
    gl_Position = clipPoint(worldPoint(aPosition));
}

#fragment
void main()
{
    vec2 fromMiddle = vUv - .5;
    vec3 colour = mix(_MidColor.rgb, fromMiddle.y > 0. ? _TopColor.rgb : _BottomColor.rgb, 2. * abs(fromMiddle.y));
    float glow = max(1. - length(vec2(fromMiddle.x * .6, vUv.y / _GlowHeight)), 0.);
    outColor = vec4((colour + _GlowColor.rgb * glow * glow) * (1. - 2. * _Vignette * dot(fromMiddle, fromMiddle)), 1.);
}
