# The menus' wipe: a leaning front of diamonds that grow until they meet, and shrink again on the far side.
shader "Vantor/UI/Dithered Wipe"
queue 3000
blend alpha
cull off
depthtest always
depthwrite off
float _Progress 0
float _Phase 0
float _Reverse 0
color _Color #000000

#common
#include "Canvas.glsl"

#vertex
void main() { placeVertex(); }

#fragment
const float CELLS_DOWN = 54., FRONT_WIDTH = .55;

void main()
{
    float cell = uScreen.y / CELLS_DOWN;
    vec2 grid = gl_FragCoord.xy / cell, middle = floor(grid) + .5;
    float along = dot(middle * cell / uScreen.xy, vec2(.62, -.38)) + .38;
    along = clamp(mix(along, 1. - along, _Reverse), 0., 1.);
    float passed = clamp((_Progress * (1. + FRONT_WIDTH) - along) / FRONT_WIDTH, 0., 1.);

    // The diamond starts a pixel below nothing and ends a pixel beyond its cell, so that both ends are clean.
    vec2 off = abs(grid - middle);
    float reach = mix(-1., cell + 1., mix(passed, 1. - passed, _Phase));
    outColor = vec4(_Color.rgb, clamp(reach - (off.x + off.y) * cell + .5, 0., 1.));
}
