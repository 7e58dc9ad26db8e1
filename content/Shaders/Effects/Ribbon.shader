# Drawn lines of air and of light. u runs along a line from its head or tail, v across it.
shader "Vantor/Effects/Ribbon"
queue 3000
blend alpha
cull off
depthwrite off
float _Needle 0         # 1 for particles, which need both ends pointed
float _Core 0           # the share of the width that is bright; the rest is a faint rim
float _Lamp 0           # 1 for light, which the day drowns

#common
uniform vec4 _VantorMood;
float saturate(float x) { return clamp(x, 0., 1.); }
varying vec2 uv;
varying vec4 tint;

#vertex
void main()
{
    uv = aUv0.xy;
    tint = aColor * vec4(1., 1., 1., mix(1., .25 + .75 * _VantorMood.z, _Lamp));
    vec3 point = worldPoint(aPosition);
    // Lines die away towards the lens, light the sooner, or one that passes it would lie across the picture as a bar. Particles stay thin.
    float away = distance(point, uCameraPosition);
    tint.a *= max(_Needle, saturate(mix(away * .5 - .75, away * .3 - .8, _Lamp)));
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    float reach = mix(1., clamp(min(uv.x, 1. - uv.x) * 4., 0., 1.), _Needle), aside = abs(uv.y * 2. - 1.), pixel = fwidth(aside) + 1e-4;
    float whole = clamp((reach - aside) / pixel + .5, 0., 1.) * min(1., 2. / pixel);
    float core = clamp((reach * _Core - aside) / pixel + .5, 0., 1.);
    outColor = vec4(tint.rgb, tint.a * whole * (_Core > 0. ? .25 + .75 * core : 1.));
}
