// Fenders are thinner than a lowered or hard-pressed wheel would need, so its hidden top is pressed flat. Declare _Fender: the middle of
// the arch over the hub, the radius beyond which a wheel gives way to it, and the axle's rise.
#ifdef VERTEX

// What lies so many metres within the tyre still does when both are flat.
vec3 tucked(vec3 point, float within)
{
    vec3 fromArch = point - uObjectToWorld[3].xyz - vec3(0., _Fender.x, 0.), axle = normalize(uObjectToWorld[0].xyz);
    fromArch -= (axle - vec3(0., _Fender.z, 0.)) * dot(fromArch, axle);
    float away = length(fromArch) + 1e-5, squeeze = max(1. - (_Fender.y - within) / away, 0.) * smoothstep(-.6, -.3, fromArch.y / away);
    return point - fromArch * squeeze;
}

#endif
