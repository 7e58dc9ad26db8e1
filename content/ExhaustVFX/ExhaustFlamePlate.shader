# One shell of a drawn flame: flat tones that end in a crown of tongues, redrawn some fifteen times a second. Smaller and hotter shells
# lie over larger ones.
shader "Vantor/Exhaust Volumetric Flame"
queue 3000
blend addalpha
cull back
depthwrite off
texture _MainMap white          # a sheet of burning gas: how hot it is
texture _CoolMap white
texture _WarmMap white
float _Frame 0
float _FrameCount 64
float _Columns 8
float _Rows 8
vector _AtlasSize 512 512 .001953125 .001953125
float _Opacity 1
color _BodyColor 1 .4 .05
color _CoreColor 1 1 1
color _SheathColor .05 .4 1
float _Layer 0                  # 0 rim, 1 body, 2 core, 3 the tongue at the tip
float _Phase 0
float _Turbulence 1
float _VariantBlend 0
float _DetailStrength 1

#common
varying vec3 normal, toEye;
varying vec2 place;             // round the flame, and along it

float chance(vec2 seed) { return fract(sin(dot(seed, vec2(12.9898, 78.233))) * 43758.5453); }

#vertex
void main()
{
    place = aUv0.xy;
    float drawing = floor(_Frame * .5) + floor(_Phase), corner = mod(floor(place.x * 18. + .5), 18.);
    float tongue = mod(corner, 3.) < .5 ? 1. : 0., wild = chance(vec2(corner, drawing)), late = smoothstep(.3, .94, place.y);
    vec3 spot = aPosition;
    // Every third point of a ring runs out into a tongue; between them the crown stands lower.
    spot.xy *= 1. + _Turbulence * (tongue * (.05 + .2 * wild) - .08) * smoothstep(0., .3, place.y);
    // It leaves the pipe narrow, swells and runs out.
    spot.xy *= mix(.42, 1., smoothstep(0., .4, place.y));
    // The last rings of a tongue meet in a point, or it would end in a straight cut.
    spot.xy *= mix(1., .4 / max(length(aPosition.xy), .01), tongue * late);
    spot.z = aPosition.z > .99 ? .62 : mix(spot.z, mix(.45 + .15 * wild, .75 + .6 * wild * wild, tongue), late * min(_Turbulence, 1.));
    vec3 world = worldPoint(spot);
    normal = worldDirection(aNormal);
    toEye = uCameraPosition - world;
    gl_Position = clipPoint(world);
}

#fragment
vec2 onSheet(vec2 uv)
{
    float frame = floor(mod(_Frame, _FrameCount));
    vec2 cell = vec2(mod(frame, _Columns), _Rows - 1. - floor(frame / _Columns));
    return (cell + clamp(uv, _AtlasSize.zw * _Columns, 1. - _AtlasSize.zw * _Columns)) / vec2(_Columns, _Rows);
}

float cut(float x, float threshold) { return clamp((x - threshold) / (fwidth(x) * 1.2 + 1e-4) + .5, 0., 1.); }

vec3 hueOf(vec3 light) { return light / max(max(light.r, light.g), max(light.b, 1.)); }

void main()
{
    vec2 uv = vec2(abs(place.x * 2. - 1.), place.y);
    float heat = mix(textureLod(_MainMap, onSheet(uv), 0.).r,
        .5 * (textureLod(_CoolMap, onSheet(uv.yx), 0.).r + textureLod(_WarmMap, onSheet(1. - uv), 0.).r), _VariantBlend);
    float hot = dot(normalize(normal), normalize(toEye)) + (heat - .5) * .35 * _DetailStrength - place.y * .25;

    // Nearest to the pipe the gas burns in the sheath's colour, farther out in the body's.
    vec3 body = sqrt(hueOf(_BodyColor.rgb)), core = sqrt(hueOf(_CoreColor.rgb));
    vec3 rim = mix(mix(sqrt(hueOf(_SheathColor.rgb)), vec3(1.), .12), hueOf(mix(_BodyColor.rgb, _SheathColor.rgb, .1)) * .92, cut(place.y + (heat - .5) * .2, .1));
    vec3 colour = _Layer < .5 ? mix(rim, body, cut(hot, .3)) : _Layer < 1.5 ? mix(body, core, .5 + .3 * cut(hot, .35)) : _Layer < 2.5 ? mix(core, vec3(1.), .75) : mix(body, core, .6);
    // The rim is thin gas: it glows through, most at the tongues.
    // Its light adds to what is behind it, or over a grey road it would turn brown. It dies away towards the tip.
    outColor = vec4(colour, min(_Opacity * 3., 1.) * (_Layer < .5 ? mix(.8, .25, smoothstep(.1, .8, place.y)) : mix(.74, .4, place.y)));
}
