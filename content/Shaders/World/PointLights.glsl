// The lamp that is not part of the level: the finish's spotlight. The level's own lie in the map seen from above.
#pragma keywords VANTOR_POINT_LIGHTS

uniform float _FakeLightStrength;

#if defined(VANTOR_POINT_LIGHTS) && defined(FRAGMENT)

uniform vec4 _VantorLooseLight[2];      // place, 1 / range squared; colour, and how much of it falls on the world
uniform float _FakeLightMinimumFacing, _FakeSpecularStrength;
uniform vec4 _FakeSpecularColor;

// Squared, and cut into flat pools like the headlights.
vec3 pointLightsAt(vec3 point, vec3 normal)
{
    vec4 lamp = _VantorLooseLight[0], colour = _VantorLooseLight[1];
    vec3 mirroredView = reflect(normalize(point - uCameraPosition), normal), toLamp = lamp.xyz - point;
    float squared = dot(toLamp, toLamp), reach = saturate(1. - squared * lamp.w);
    toLamp *= inversesqrt(squared + 1e-4);
    float glint = saturate(dot(mirroredView, toLamp) * 12. - 11.) * _FakeSpecularStrength;
    vec3 light = colour.rgb * (max(dot(normal, toLamp), _FakeLightMinimumFacing) + _FakeSpecularColor.rgb * glint)
        * (reach * reach * _FakeLightStrength);
    float sum = max(max(light.r, light.g), max(light.b, 1e-5));
    return light * (colour.a * steppedLight(sum / (1. + .6 * sum)) / sum);
}

#else

vec3 pointLightsAt(vec3 point, vec3 normal) { return vec3(0.); }

#endif
