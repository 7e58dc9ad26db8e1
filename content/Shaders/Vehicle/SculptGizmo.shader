# The arrows that pull at a body, drawn over everything: 1 is red, to the side; 2 green, up; 3 blue, ahead. The one that is held shines.
shader "Vantor/Vehicle/SculptGizmo"
queue 3900
blend alpha
depthtest always
depthwrite off
float _BSActiveHandle -1

#common
varying vec4 ink;

#vertex
void main()
{
    vec3 colour = aColor.rgb;
    float handle = colour.r > max(colour.g, colour.b) ? 1. : colour.g > colour.b ? 2. : 3.;
    bool held = abs(handle - _BSActiveHandle) < .5;
    float lit = .82 + .18 * dot(normalize(worldDirection(aNormal)), normalize(vec3(.3, 1., -.4)));
    ink = vec4(held ? mix(colour, vec3(1.), .55) : colour * lit, held || _BSActiveHandle < .5 ? 1. : .25);
    gl_Position = clipPoint(worldPoint(aPosition));
}

#fragment
void main() { outColor = ink; }
