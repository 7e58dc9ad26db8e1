# A part that the player has put on a car. uv2 is how metallic and how smooth it is, the lamp that lights it (1 always, 2 with the
# headlights, 3 with the brake, 4 never), and how much of the body's paint it takes.
shader "Vantor/Vehicle/FabricationLite"
queue 2490
color _FabPaintColor #C0C0C0
vector _FabSignals 1 1 0 0
float _GhostFade 0

#common
#include "Shaders/Vehicle/Vehicle.glsl"
#include "Shaders/Vehicle/Paint.glsl"
varying vec3 colour;
varying vec3 made;

#vertex
void main()
{
    colour = mix(aColor.rgb, _FabPaintColor.rgb, aUv2.w);
    made = aUv2.xyz;
    placeAndLight(vec3(0.));
}

#fragment
void main()
{
    Facing f = facing();
    int lamp = int(made.z + .5);
    int kind = made.x > .85 ? CHROME : made.x > .3 ? METALLIC : made.y < .35 ? MATTE : GLOSS;
    vec4 a = kind == CHROME ? vec4(1.) : vec4(0., made.x, made.y, .3), b = vec4(kind == CHROME ? .2 : 3., 0., 0., kind == CHROME ? 1. : .3);
    outColor = painted(lamp > 0 ? colour * .55 : colour, kind, a, b, f, vec3(0.), 0.);

    // A lens is dark glass with a glint; lit, it burns out towards white in the middle of the view.
    float lit = lamp == 0 || lamp == 4 ? 0. : lamp == 1 ? _FabSignals.x : lamp == 2 ? _FabSignals.y : _FabSignals.z;
    vec3 burning = mix(colour, vec3(1.), .55 * f.toViewer * f.toViewer);
    outColor.rgb = mix(outColor.rgb, burning, lit * mix(.75, 1., saturate(_VantorMood.z * 3.)));
    dissolve();
}
