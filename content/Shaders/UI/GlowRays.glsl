// What the two glows with rays share. A ray arrives as four vertices in the middle of the rect, and is placed here.
#include "Canvas.glsl"
uniform float _VN_UIUnscaledTime;

float scatter(float seed) { return fract(sin(seed * 431.7) * 917.3); }

#ifdef VERTEX
bool isRay() { return aUv0.w < 0.; }

vec2 halfSize() { return vec2(aUv3.x, -aUv0.w); }

// Each ray swells and shrinks at a pace of its own.
float rayLife() { return .5 + .5 * sin(_VN_UIUnscaledTime * (2.2 + 2.4 * scatter(aUv0.z)) + aUv0.z * 97.); }

void placeRay(vec2 root, vec2 direction, float rayLength, float halfWidth)
{
    vec2 offset = root + direction * rayLength * aUv0.x + vec2(-direction.y, direction.x) * halfWidth * aUv0.y;
    gl_Position = clipPoint(worldPoint(vec3(aPosition.xy + offset * aUv3.y, 0.)));
}
#endif
