// The lamps that are not part of the level, such as the finish spotlight. The level's own lie in the map seen from above.
#pragma keywords VANTOR_POINT_LIGHTS

uniform vec4 _FakeLightPosRange[5], _FakeLightColorStrength[5];
uniform float _FakeLightStrength;

#if defined(VANTOR_POINT_LIGHTS) && defined(FRAGMENT)

uniform float _FakeLightRenderingLayerMask[5];
uniform float _FakeLightIsLoose[5];     // 0 for a lamp of the level, and for a slot that only repeats another
uniform float _FakeLightMinimumFacing, _FakeSpecularStrength;
uniform vec4 _FakeSpecularColor;

vec3 pointLightAt(vec4 lamp, vec3 colour, float loose, float layers, vec3 point, vec3 normal, vec3 mirroredView)
{
    vec3 toLamp = lamp.xyz - point;
    float squared = dot(toLamp, toLamp), reach = saturate(1. - squared * lamp.w);
    toLamp *= inversesqrt(squared + 1e-4);
    float glint = saturate(dot(mirroredView, toLamp) * 12. - 11.) * _FakeSpecularStrength;
    float reaches = loose * mod(layers, 2.);    // the world lies on the first layer
    return colour * (max(dot(normal, toLamp), _FakeLightMinimumFacing) + _FakeSpecularColor.rgb * glint) * (reach * reach * reaches);
}

// Squared, and cut into flat pools like the headlights.
vec3 pointLightsAt(vec3 point, vec3 normal)
{
    vec3 mirroredView = reflect(normalize(point - uCameraPosition), normal), light = vec3(0.);
    for (int i = 0; i < 5; i++)
    {
        light += pointLightAt(_FakeLightPosRange[i], _FakeLightColorStrength[i].rgb, _FakeLightIsLoose[i], _FakeLightRenderingLayerMask[i],
            point, normal, mirroredView);
    }
    light *= _FakeLightStrength;
    float sum = max(max(light.r, light.g), max(light.b, 1e-5));
    return light * (steppedLight(sum / (1. + .6 * sum)) / sum);
}

#else

vec3 pointLightsAt(vec3 point, vec3 normal) { return vec3(0.); }

#endif
