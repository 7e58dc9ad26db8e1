# Vinyl on car paint. uv0 is the place on the artwork, uv1 the paint's own first set, and uv2 the way to the artwork's right.
shader "Vantor/Vehicle/DecalLite"
tag LaidOver Body
queue 2850
blend alpha
depthwrite off
keywords _PAINTTYPE_CHROME _STICKER_ENGRAVED
keywords _VEHICLE_WEAR_ON
texture _MainTex white
color _Color #FFFFFF
float _Cutoff .5
float _Metallic 0
float _Smoothness .2
float _PaintType 0
vector _EngraveTexel 1 1 1 1
float _FakeHeadlightBounceStrength .5
vector _DirtBySide 0 0 0 0
vector _ScratchesBySide 0 0 0 0
vector _RustBySide 0 0 0 0
float _DirtTop 0
float _ScratchesTop 0
float _RustTop 0
float _WearPatternSeed 17
texture _WearMask grey
texture _WearDetail grey
vector _WearToCar0 1 0 0 0
vector _WearToCar1 0 1 0 0
vector _WearToCar2 0 0 1 0
vector _WearCarSize 1 1 1 1
float _GhostFade 0
keywords _BS_FOUR
float _BSEnabled 0
vector _BSControls[64]

#common
#include "Shaders/Vehicle/Vehicle.glsl"
#include "Shaders/Vehicle/Paint.glsl"
#include "Shaders/Vehicle/Wear.glsl"

varying vec3 art;       // the place on it, and the body's line of light
#ifdef _STICKER_ENGRAVED
varying vec3 across;
#endif

#vertex
void main()
{
    art = vec3(aUv0.xy, aUv1.y);
#ifdef _STICKER_ENGRAVED
    across = worldDirection(aUv2.xyz);
#endif
    placeWear();
    float nose = saturate(aPosition.z - 1.2) * saturate(aNormal.z + .3);
    vec3 point = placeAndLight(vec3(.5, .44, .33) * (nose * _FakeHeadlightBounceStrength * _VantorMood.z));

    // Drawn a little nearer than it is, and more so from further away, where the body is a coarser one. The finest body bulges out by some
    // millimetres, which are a longer way to the eye where its skin is seen flat.
    vec3 view = uCameraPosition - point;
    float far = length(view), facing = max(dot(normalize(normal), view) / far, .06);
    gl_Position = clipPoint(point + view * min(max(.0025 + .0016 * far, .003 / facing) / far, .5));
}

#fragment
void main()
{
    vec4 ink = texture(_MainTex, art.xy);

    // Half of a texel's cover is its edge, whatever its size on the screen.
    float cover = saturate((ink.a - _Cutoff) / max(fwidth(ink.a), .08) + .5) * _Color.a;
    Facing f = facing();
    vec3 colour = ink.rgb * _Color.rgb;
#ifdef _STICKER_ENGRAVED
    // The artwork is cut into a chromed plate: its walls catch the light on one side and lie in the dark on the other.
    vec2 texel = _EngraveTexel.xy * 1.5;
    float grey = greyOf(ink.rgb);
    vec2 slope = vec2(greyOf(texture(_MainTex, art.xy + vec2(texel.x, 0.)).rgb), greyOf(texture(_MainTex, art.xy + vec2(0., texel.y)).rgb)) - grey;
    vec3 right = normalize(across), up = cross(right, f.n);
    f.n = normalize(f.n - (right * slope.x + up * slope.y) * 1.5);
    colour = _Color.rgb * mix(.55, 1.05, grey);
#endif
#ifdef _PAINTTYPE_CHROME
    vec4 shown = painted(colour, CHROME, vec4(1.), vec4(.2, 0., 0., 1.), f, vec3(0.), saturate(art.z));
#else
    vec4 shown = painted(colour, MATTE, vec4(0.), vec4(.3 + 1.4 * _Smoothness), f, vec3(0.), saturate(art.z));
#endif
    outColor = vec4(worn(shown, f).rgb, cover);
    if (cover <= 0. || min(min(art.x, art.y), min(1. - art.x, 1. - art.y)) < 0.) discard;
    dissolve();
}
