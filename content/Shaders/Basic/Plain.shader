# One colour under a fixed light over the viewer's left shoulder. It needs no globals, so it suits tools and tests.
shader "Vantor/Plain"
color _BaseColor 1 1 1 1

#common
varying vec3 shaded;

#vertex
void main()
{
    vec3 light = normalize(vec3(0., 1.2, 0.) - .5 * uCameraRight - .7 * uCameraForward);
    float facing = dot(normalize(worldDirection(aNormal)), light) * .5 + .5;
    shaded = aColor.rgb * _BaseColor.rgb * mix(vec3(.36, .42, .56), vec3(1.08, 1.05, 1.), facing);
    gl_Position = clipPoint(worldPoint(aPosition));
}

#fragment
void main() { outColor = vec4(shaded, 1.); }
