# The racing-line guide: one chevron a cell, turned by the slide that the place asks for.
shader "Vantor/World/Arrow Strip"
queue 2975
blend alpha
cull off
depthwrite off
float _ArrowFill .55        # the share of a cell's length that its arrow takes
float _ArrowAspect 1.2      # the arrow's width over its length

#common
#include "Shaders/Lighting.glsl"

varying vec4 vCell, vColour;

#vertex
void main()
{
    vCell = vec4(aUv0.xy, aUv1.xy);
    vec3 point = worldPoint(aPosition);
    // Beside the car an arrow would fill the picture, and it is one that the car has passed.
    vColour = vec4(aColor.rgb, aColor.a * saturate(distance(point.xz, uCameraPosition.xz) * .2 - 1.1));
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    // In arrow lengths from the cell's middle, so that turning keeps the shape.
    vec2 scale = vec2(_ArrowAspect, 1. / _ArrowFill), place = vec2(vCell.x - .5, fract(vCell.y) - .5) * scale;
    vec2 ahead = normalize(vCell.zw), turned = vec2(dot(place, vec2(ahead.y, -ahead.x)), dot(place, ahead));
    float pixel = length(fwidth(vCell.xy) * scale) * .8 + 1e-4;
    // Long and pointed, since the driver sees it from low behind.
    float inside = min((.36 - abs(turned.y - .34 + 2.2 * abs(turned.x))) * .41, .23 * _ArrowAspect - abs(turned.x));
    vec3 colour = mix(vColour.rgb, vec3(1.), .45 * (1. - saturate((inside - .025) / pixel + .5)));
    outColor = vec4(colour, vColour.a * saturate(inside / pixel + .5));
}
