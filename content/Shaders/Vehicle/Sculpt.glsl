// The shape that a player has given the body. Up to four controls pull at each vertex: aUv4 names them, aUv5 weighs them, and aUv6 and
// aUv7 say how fast the weights grow along the surface, from which the normal follows. Declare _BS_FOUR, _BSEnabled and _BSControls[64].
#if defined(VERTEX) && defined(_BS_FOUR)

void sculpt(inout vec3 point, inout vec3 n)
{
    if (_BSEnabled < .5) return;
    ivec4 id = ivec4(aUv4 * 255. + .5);
    mat4 pull = mat4(_BSControls[id.x], _BSControls[id.y], _BSControls[id.z], _BSControls[id.w]);
    point += (pull * aUv5).xyz;

    // Two directions along the surface, as the normal alone gives them.
    float s = n.z < 0. ? -1. : 1., a = -1. / (s + n.z), b = n.x * n.y * a;
    vec3 along = vec3(1. + s * n.x * n.x * a, s * b, -s * n.x), across = vec3(b, s + n.y * n.y * a, -n.y);
    n = normalize(cross(along + (pull * aUv6).xyz, across + (pull * aUv7).xyz));
}

#else
#define sculpt(point, n)
#endif
