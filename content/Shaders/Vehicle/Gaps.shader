# The gaps between panels. A ribbon is spread here, along uv.xyz by uv.w metres, and fades instead of getting thinner than a pixel.
shader "Vantor/Vehicle/Gaps"
tag LaidOver Body
queue 2950
blend alpha
cull off
depthwrite off
float _GhostFade 0
keywords _BS_FOUR
float _BSEnabled 0
vector _BSControls[64]

#common
#include "Shaders/Vehicle/Sculpt.glsl"
varying float strength;
varying vec3 across;

#vertex
void main()
{
    vec3 shaped = aPosition, n = aNormal;
    sculpt(shaped, n);
    vec3 point = worldPoint(shaped), side = worldDirection(aUv0.xyz), toEye = uCameraPosition - point;
    float far = length(toEye);
    toEye /= far;
    float pixel = 2. * far * uScreen.w / uViewToClip[1][1];
    vec3 normal = worldDirection(n);
    float facing = dot(normal, toEye);
    vec3 aside = side * facing - normal * dot(side, toEye);    // square to the gap as it is seen
    float wide = max(.001, length(aside)), width = aUv0.w * max(0., facing) / wide;
    float spread = max(width * 1.3, .95 * pixel);
    strength = sqrt(width / spread) * smoothstep(.04, .3, facing) * (1. - _GhostFade) * (1. - smoothstep(12., 30., far));
    across = aUv0.xyz;
    gl_Position = clipPoint(point + aside / wide * spread + toEye * (.004 + spread / max(.1, facing)));
}

#fragment
void main() { outColor = vec4(.02, .015, .04, strength * (1. - dot(across, across))); }
