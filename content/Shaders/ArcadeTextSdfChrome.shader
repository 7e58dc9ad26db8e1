# Arcade titles of bevelled metal, silver or gold, that mirror a sky with a dark horizon.
shader "Vantor/UI/Arcade Text SDF Chrome"
queue 3000
blend premultiplied
cull off
depthtest always
depthwrite off
texture _MainTex white
texture _ArcadeAtlas0 white
texture _ArcadeAtlas1 white
texture _ArcadeAtlas2 white
texture _ArcadeAtlas3 white
float _ArcadeSdfRange 72
vector _ArcadeUvPerDesign
float _ArcadeGold 0

#common
#include "Shaders/UI/Arcade.glsl"

#vertex
void main() { placeLetter(); }

#fragment
uniform vec4 _ArcadeChromeSpecularColor, _ArcadeChromeRimColor, _ArcadeChromeContourColor, _ArcadeChromeHalfVector;
uniform vec4 _ArcadeChrome0;    // bevel width, roundness, bevel height, tilt of the environment
uniform vec4 _ArcadeChrome1;    // specular power, specular strength, rim strength, smoothing

float heightAt(vec2 offset)
{
    float t = clamp(distanceAt(offset) / _ArcadeChrome0.x, 0., 1.);
    return mix(t * t * (3. - 2. * t), sqrt(t * (2. - t)), _ArcadeChrome0.y);
}

// Slopes taken across a ring as wide as the smoothing stand in for blurring the height.
vec3 bevelNormal()
{
    const int Taps = 8;
    float radius = max(_ArcadeChrome1.w, .5);
    vec2 slope = vec2(0.);
    for (int i = 0; i < Taps; i++)
    {
        vec2 direction = vec2(cos(6.2832 * (float(i) + .5) / float(Taps)), sin(6.2832 * (float(i) + .5) / float(Taps)));
        slope += direction * heightAt(direction * radius);
    }
    return normalize(vec3(-slope * _ArcadeChrome0.x * _ArcadeChrome0.z * 1.4 / (float(Taps) * radius), 1.));
}

vec3 gilded(vec3 silver)
{
    float light = dot(silver, vec3(.3, .59, .11));
    vec3 gold = mix(vec3(.18, .06, .02), vec3(.5, .23, .04), smoothstep(0., .28, light));
    gold = mix(gold, vec3(1., .71, .17), smoothstep(.28, .66, light));
    gold = mix(gold, vec3(1., .9, .52), smoothstep(.66, .92, light));
    return mix(gold, vec3(1., .99, .9), smoothstep(.92, 1., light));
}

vec3 metal()
{
    vec3 normal = bevelNormal();
    vec3 colour = palette(EnvironmentRow, _ArcadeChrome0.w * effect.x / DesignSize + normal.y * normal.z + .5).rgb;
    float specular = pow(max(dot(normal, _ArcadeChromeHalfVector.xyz), 0.), max(_ArcadeChrome1.x, 1.));
    colour += _ArcadeChromeSpecularColor.rgb * specular * _ArcadeChrome1.y;
    colour += _ArcadeChromeRimColor.rgb * pow(max(1. - normal.z, 0.), 4.) * _ArcadeChrome1.z;
    colour = min(colour, 1.);
    return mix(colour, gilded(colour), _ArcadeGold);
}

void main()
{
    float sharpness = pixelsPerDesignPixel(), distance = distanceAt(vec2(0.));
    vec3 glow = mix(_ArcadeGlowColor.rgb, vec3(1., .7, .22), _ArcadeGold);
    vec4 picture = shadowAndGlow(distance, sharpness, glow);

    // No light outline covers the glow's band here; seen once over the shadow, it would look dull.
    over(picture, glow, band(distance, _ArcadeGlow.x, sharpness) * _ArcadeGlow.z);
    over(picture, _ArcadeChromeContourColor.rgb, band(distance, _ArcadeOutlineWidths.w, sharpness));
    float ink = inside(distance, sharpness);
    if (ink > 0.) over(picture, metal(), ink);
    outColor = finish(picture);
}
