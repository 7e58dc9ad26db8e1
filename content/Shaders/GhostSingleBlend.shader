# The shell of a ghost car: one pale colour, clear where it faces the viewer and bright along its outline. It is drawn before the cars
# and leaves no depth, so it never covers one.
shader "Vantor/Ghost Single Blend"
queue 2470
tag RenderType TransparentCutout
blend alpha
depthwrite off
color _BaseColor #A6A6BF
float _GhostFade 0
float _Fill .2                              # how solid the clear part is

#common
varying float edge;
varying float top;

#vertex
void main()
{
    vec3 point = worldPoint(aPosition), n = normalize(worldDirection(aNormal));
    edge = 1. - min(abs(dot(n, normalize(uCameraPosition - point))), 1.);
    top = n.y * .5 + .5;
    gl_Position = clipPoint(point);
}

#fragment
void main()
{
    float rim = smoothstep(.45, .95, edge);
    vec3 colour = mix(_BaseColor.rgb * (.7 + .6 * top) * vec3(.85, 1.1, 1.25), vec3(.85, .97, 1.), rim);
    outColor = vec4(colour, _GhostFade * (_Fill + .4 * rim));
}
