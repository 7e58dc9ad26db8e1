// What rain does to a level surface: it mirrors the sky, and each near lamp as an upright streak.
#pragma keywords VANTOR_WET

uniform vec4 _VantorRainWet;            // the sheen's colour, and how wet the road is
uniform vec4 _VantorDrySpans[4];        // two (start, end) pairs each, in metres along the road
uniform vec4 _VantorMirroredLamps[5];   // place, and how far its streak has come
uniform vec4 _VantorMirroredColour;     // theirs, with its largest channel in alpha

flat varying vec3 vLampColour;

#ifdef VERTEX

// How wet the road is at a distance along it. It also hands on the lamps' colour.
float wetSurface(float metres)
{
    vLampColour = sqrt(_VantorMirroredColour.rgb / max(_VantorMirroredColour.a, 1e-4));
    float inside = 0.;
    for (int i = 0; i < 4; i++)
    {
        vec2 depth = min(metres - _VantorDrySpans[i].xz, _VantorDrySpans[i].yw - metres);
        inside = max(inside, max(depth.x, depth.y));
    }
    return _VantorRainWet.w * (1. - saturate(inside / 5.));
}

#else

// The mirrored colour, and in alpha how much of it shows at this angle. The normal may be a little longer than 1.
vec4 mirrorAt(vec3 point, vec3 normal)
{
    vec3 view = point - uCameraPosition, ray = reflect(view, normal);
    float grazing = 1. - saturate(-dot(normal, view) * inversesqrt(dot(view, view))), streak = 0.;

    // Lamps are compared with the ray by their slopes along its way over the ground, which spares a root for each.
    ray *= inversesqrt(max(dot(ray.xz, ray.xz), .01));
    // A long lens shows a streak as narrow as a usual one does: it would otherwise stand on the road as a wide arch.
    float zoom = max(.577 * uViewToClip[1][1], 1.), wide = 300. * zoom * zoom;
    float tall = 14. / (1. + 2. * ray.y * ray.y), along = dot(ray.xz, point.xz), across = ray.x * point.z - ray.z * point.x;
    for (int i = 0; i < 5; i++)
    {
        vec4 lamp = _VantorMirroredLamps[i];
        vec2 slopes = vec2(ray.x * lamp.z - ray.z * lamp.x - across, lamp.y - point.y) / max(dot(ray.xz, lamp.xz) - along, .01) - vec2(0., ray.y);
        streak = max(streak, 1.05 * lamp.w - wide * slopes.x * slopes.x - tall * slopes.y * slopes.y);
    }

    // Right below a lamp, looked at from above, it would burn on the road like a fire.
    streak = steps(streak * saturate(grazing * 2.5 - 1.), 4.);
    return vec4(skyAt(ray.y * 1.1) + vLampColour * streak, max(.06 + .94 * grazing * grazing * grazing, streak));
}

#endif
