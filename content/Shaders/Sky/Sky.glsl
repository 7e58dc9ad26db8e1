// The sky's layers stand round the eye at the greatest depth. They are drawn after all that is solid, from the back to the front,
// and so cost nothing where a hill or a tree hides them.
#include "Shaders/Lighting.glsl"

#ifdef VERTEX

vec4 skyPoint(vec3 fromEye)
{
    vec4 clip = uViewToClip * vec4(mat3(uWorldToView) * fromEye, 1.);
    return vec4(clip.xy, clip.w * .999999, clip.w);
}

// The camera's right, kept level.
vec3 levelRight() { return normalize(vec3(uCameraRight.x, 0., uCameraRight.z) + vec3(1e-5, 0., 0.)); }

#endif
