// What rain does to a level surface: it mirrors the sky, and each near lamp as an upright streak.
#pragma keywords VANTOR_WET

uniform vec4 _VantorRainWet;            // the sheen's colour, and how wet the road is
uniform vec4 _VantorDrySpans[4];        // two (start, end) pairs each, in metres along the road
uniform vec4 _FakeLightPosRange[5], _FakeLightColorStrength[5];
uniform float _FakeLightStrength;

float wetnessAlong(float metres)
{
    float inside = 0.;
    for (int i = 0; i < 4; i++)
    {
        vec2 depth = min(metres - _VantorDrySpans[i].xz, _VantorDrySpans[i].yw - metres);
        inside = max(inside, max(depth.x, depth.y));
    }
    return _VantorRainWet.w * (1. - saturate(inside / 5.));
}

#ifdef FRAGMENT

// The mirrored colour, and in alpha how much of it shows at this angle.
vec4 mirrorAt(vec3 point, vec3 normal)
{
    vec3 view = normalize(point - uCameraPosition), ray = reflect(view, normal);
    float grazing = 1. - saturate(-dot(normal, view)), streak = 0.;
    for (int i = 0; i < 5; i++)
    {
        vec3 toLamp = normalize(_FakeLightPosRange[i].xyz - point);
        float aside = ray.x * toLamp.z - ray.z * toLamp.x, above = ray.y - toLamp.y;
        if (dot(ray.xz, toLamp.xz) > 0.) streak = max(streak, 1.05 - 330. * aside * aside - 14. * above * above);
    }
    vec3 lamp = sqrt(_FakeLightColorStrength[0].rgb / max(_FakeLightColorStrength[0].a, 1e-4));
    streak = steps(streak, 4.) * saturate(_FakeLightStrength);
    return vec4(skyAt(saturate(ray.y * 1.3)) + lamp * streak, max(.06 + .94 * grazing * grazing * grazing, streak));
}

#endif
