# A ball of burning gas in three flat tones, from white-hot to smoky. It burns away from its rim.
shader "Vantor/Exhaust Fire Particle"
queue 3050
blend alpha
cull off
depthwrite off
texture _MainTex white
color _Tint 1.25 .72 .28
float _Intensity 4.8
vector _Coverage .018 .42 0 0   # how hot the gas must be to show at birth, and at death
float _WhiteHot 3.2
float _TintBlend .58
float _Columns 8
float _Rows 8

#common
varying vec2 uv;
varying vec4 tint;
varying float age;

#vertex
void main()
{
    age = aUv0.z;
    tint = aColor;
    float frame = floor(mod(age * 32. + aUv0.w * 64., _Columns * _Rows));
    uv = (vec2(mod(frame, _Columns), _Rows - 1. - floor(frame / _Columns)) + mix(vec2(.04), vec2(.96), aUv0.xy)) / vec2(_Columns, _Rows);
    gl_Position = clipPoint(worldPoint(aPosition));
}

#fragment
float cut(float x, float threshold) { return clamp((x - threshold) / (fwidth(x) * 1.2 + 1e-4) + .5, 0., 1.); }

void main()
{
    float heat = textureLod(_MainTex, uv, 0.).r, gone = mix(_Coverage.x, _Coverage.y, age) + .12;
    vec3 hue = sqrt(tint.rgb / max(max(tint.r, max(tint.g, tint.b)), .001));
    vec3 flame = mix(hue, hue * sqrt(_Tint.rgb), _TintBlend) * (_Intensity * .21);
    vec3 colour = mix(flame * .82, mix(flame, vec3(1., .95, .7), .55), cut(heat, gone + .14));
    colour = mix(colour, vec3(1., .98, .9), cut(heat, gone + .3 + age * _WhiteHot * .2));
    outColor = vec4(min(colour, 1.), tint.a * cut(heat, gone));
}
