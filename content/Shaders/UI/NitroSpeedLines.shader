# Streaks that rush outward from the point that the car drives at, leaving the middle of the picture free.
shader "Vantor/UI/Nitro Speed Lines"
queue 3000
blend addalpha
cull off
float _Intensity 0
color _Tint #26CCFF
float _Speed 1
float _Length 0.5
float _Density 0.6
float _Focus 0.3

#common
#include "Canvas.glsl"

#vertex
void main() { placeVertex(); }

#fragment
const float Lanes = 60.;

void main()
{
    vec2 away = (gl_FragCoord.xy * uScreen.zw - vec2(.5, .55)) * vec2(1.45, 1.);
    float radius = length(away);
    // A diamond's angle: not even, but as good here as a true one, and much cheaper.
    float lane = (away.x / (abs(away.x) + abs(away.y) + 1e-4) + 1.) * sign(away.y) * Lanes * .5;
    float chance = fract(floor(lane) * .618034), other = fract(chance * 37.77);
    float along = fract(radius * .9 - uTime.x * _Speed * (1.4 + other) + chance * 7.) / _Length;
    float width = along < 1. ? .5 * along * (1. - along) : 0.;
    float streak = smoothstep(0., .06, width - abs(fract(lane) - .5)) * step(other, _Density);
    float light = streak * smoothstep(_Focus, _Focus + .25, radius) * min(_Intensity, 1.6) * .85;
    outColor = vec4(mix(_Tint.rgb, vec3(1.), .55), light * tint.a);
}
