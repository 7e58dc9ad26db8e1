// What both arcade looks share. Distances are design pixels, positive inside the ink; pictures are premultiplied.
#include "Canvas.glsl"

uniform sampler2D _ArcadePaletteLUT;
uniform vec4 _ArcadeGlowColor, _ArcadeShadowColor;
uniform vec4 _ArcadeGlow;             // width, blur, strength, range of the glow row
uniform vec4 _ArcadeOutlineWidths;    // outer, light, inner, chrome contour
uniform vec4 _ArcadeShadow;           // right, down, width, opacity

flat varying vec4 neighbour;          // its part of the atlas, with its page + 1 added to x; 0 if there is none
flat varying vec4 bounds;             // our own part of the atlas
varying vec4 effect;                  // x: height above the baseline; zw: from our place in the atlas to the neighbour's

#ifdef VERTEX
void placeLetter()
{
    placeVertex();
    neighbour = aUv1;
    effect = aUv2;
    bounds = aUv3;
}
#else
const float FillRow = 0., ShineRow = 1., EnvironmentRow = 2., GlowRow = 3.;
const float DesignSize = 72.;

vec4 palette(float row, float t) { return textureLod(_ArcadePaletteLUT, vec2((t * 255. + .5) / 256., (row + .5) / 4.), 0.); }

float neighbourField(vec2 at)
{
    float page = floor(neighbour.x);
    at = clamp(at, vec2(neighbour.x - page, neighbour.y), neighbour.zw);
    if (page == 1.) return textureLod(_ArcadeAtlas0, at, 0.).r;
    if (page == 2.) return textureLod(_ArcadeAtlas1, at, 0.).r;
    if (page == 3.) return textureLod(_ArcadeAtlas2, at, 0.).r;
    if (page == 4.) return textureLod(_ArcadeAtlas3, at, 0.).r;
    return 0.;
}

// The distance to the nearer of the two letters, from a point this far to the right and up.
float distanceAt(vec2 offset)
{
    vec2 at = uv.xy + offset * _ArcadeUvPerDesign.xy;
    float own = textureLod(_MainTex, clamp(at, bounds.xy, bounds.zw), 0.).r;
    return (max(own, neighbourField(at + effect.zw)) - .5) * _ArcadeSdfRange;
}

float pixelsPerDesignPixel() { return inversesqrt(dFdx(effect.x) * dFdx(effect.x) + dFdy(effect.x) * dFdy(effect.x) + 1e-12); }

float inside(float distance, float sharpness) { return clamp(distance * sharpness + .5, 0., 1.); }

float band(float distance, float halfWidth, float sharpness) { return halfWidth > 0. ? inside(halfWidth - abs(distance), sharpness) : 0.; }

void over(inout vec4 picture, vec3 colour, float opacity) { picture = mix(picture, vec4(colour, 1.), opacity); }

vec4 shadowAndGlow(float distance, float sharpness, vec3 glowColour)
{
    vec4 picture = vec4(0.);
    float shadow = distanceAt(vec2(-_ArcadeShadow.x, _ArcadeShadow.y));
    over(picture, _ArcadeShadowColor.rgb, band(shadow, _ArcadeShadow.z, sharpness) * _ArcadeShadow.w);

    // A font with a short field ends before the glow does; fading it out there hides the edge of the letter's quad.
    float fieldLeft = clamp((_ArcadeSdfRange * .5 + distance) * .25 - .25, 0., 1.);
    over(picture, glowColour, palette(GlowRow, abs(distance) / _ArcadeGlow.w).a * fieldLeft);
    over(picture, glowColour, band(distance, _ArcadeGlow.x, sharpness) * _ArcadeGlow.z);
    return picture;
}

// A vertex colour other than white takes the place of the palette's hue, and leaves its whites and blacks.
vec4 finish(vec4 picture)
{
    float lightest = max(picture.r, max(picture.g, picture.b)), darkest = min(picture.r, min(picture.g, picture.b));
    float high = max(tint.r, max(tint.g, tint.b)), low = min(tint.r, min(tint.g, tint.b));
    vec3 hue = (tint.rgb - low) / max(high - low, .01);
    vec3 recoloured = mix(vec3(max(darkest - (lightest - darkest) * .3, 0.)), vec3(lightest), hue);
    return vec4(mix(picture.rgb, recoloured, min((high - low) * 8., 1.)) * high, picture.a) * tint.a;
}
#endif
