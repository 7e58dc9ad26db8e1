# Arcade titles: shadow, glow, a dark, a light and a dark outline, a fill with a horizon, shine and a fine edge.
shader "Vantor/UI/Arcade Text SDF Layered"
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

#common
#include "Shaders/UI/Arcade.glsl"

#vertex
void main() { placeLetter(); }

#fragment
uniform vec4 _ArcadeDarkOutlineColor, _ArcadeLightOutlineColor;
uniform vec4 _ArcadeFineEdge;    // down, width, opacity
uniform float _ArcadeShineStrength;

// In small letters the dark horizon would look like a line through the words, so there it pales.
vec3 fill(float t, float sharpness)
{
    vec3 colour = palette(FillRow, t).rgb, plain = mix(palette(FillRow, 0.).rgb, palette(FillRow, 1.).rgb, t);
    return mix(max(colour, plain), colour, smoothstep(.26, .46, sharpness));
}

void main()
{
    float sharpness = pixelsPerDesignPixel(), distance = distanceAt(vec2(0.)), height = effect.x / DesignSize;
    vec4 picture = shadowAndGlow(distance, sharpness, _ArcadeGlowColor.rgb);
    over(picture, _ArcadeDarkOutlineColor.rgb, band(distance, _ArcadeOutlineWidths.x, sharpness));
    over(picture, _ArcadeLightOutlineColor.rgb, band(distance, _ArcadeOutlineWidths.y, sharpness));
    over(picture, _ArcadeDarkOutlineColor.rgb, band(distance, _ArcadeOutlineWidths.z, sharpness));
    over(picture, fill((.82 - height) / 1.02, sharpness), inside(distance, sharpness));
    if (_ArcadeShineStrength > 0.)
    {
        vec4 shine = palette(ShineRow, (.62 - height) / .68);
        picture.rgb = mix(picture.rgb, shine.rgb * picture.a, shine.a * _ArcadeShineStrength);
    }
    if (_ArcadeFineEdge.z > 0.)
    {
        float below = distanceAt(vec2(0., _ArcadeFineEdge.x));
        over(picture, _ArcadeShadowColor.rgb, band(below, _ArcadeFineEdge.y, sharpness) * _ArcadeFineEdge.z);
    }
    outColor = finish(picture);
}
