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
varying vec2 vView;     // where the driver looks, in the strip's own directions

#vertex
void main()
{
    vCell = vec4(aUv0.xy, aUv1.xy);
    vec3 point = worldPoint(aPosition);
    vec2 view = point.xz - uCameraPosition.xz, right = aUv1.zw;
    vView = vec2(dot(view, right), dot(view, vec2(-right.y, right.x)));
    // Beside the car an arrow would fill the picture, and it is one that the car has passed.
    vColour = vec4(aColor.rgb, aColor.a * saturate(length(view) * .2 - 1.1));
    gl_Position = clipPoint(point);
}

#fragment
// The driver looks along the road from low above it: what is drawn out along his view has its own shape for him, wherever it points.
vec2 seen(vec2 place, vec2 view) { return place - view * dot(place, view) * .62; }

void main()
{
    // In arrow lengths from the cell's middle, so that turning keeps the shape.
    vec2 scale = vec2(_ArrowAspect, 1. / _ArrowFill), view = normalize(vView);
    vec2 place = seen(vec2(vCell.x - .5, fract(vCell.y) - .5) * scale, view), ahead = normalize(seen(vCell.zw, view));
    vec2 turned = vec2(dot(place, vec2(ahead.y, -ahead.x)), dot(place, ahead));
    vec2 cell = vCell.xy * scale;
    float pixel = length(abs(seen(dFdx(cell), view)) + abs(seen(dFdy(cell), view))) * .8 + 1e-4;
    float inside = min((.15 - abs(turned.y - .12 + abs(turned.x))) * .71, .2 * _ArrowAspect - abs(turned.x));
    vec3 colour = mix(vColour.rgb, vec3(1.), .45 * (1. - saturate((inside - .025) / pixel + .5)));
    outColor = vec4(colour, vColour.a * saturate(inside / pixel + .5));
}
