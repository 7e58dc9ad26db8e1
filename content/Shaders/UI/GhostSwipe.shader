# A car that is not there: its picture in pale light, over which a slanted band wipes again and again.
shader "Vantor/UI/Ghost Swipe"
queue 3000
blend premultiplied
cull off
depthtest always
depthwrite off
texture _MainTex white

#common
#include "Canvas.glsl"
uniform float _VN_UIUnscaledTime;

#vertex
void main() { placeVertex(); }

#fragment
void main()
{
    vec4 car = texture(_MainTex, uv.xy);
    float light = dot(car.rgb, vec3(.3, .59, .11));
    float swipe = max(0., 1. - abs(uv.x + uv.y * .4 - mix(-.3, 2.2, fract(_VN_UIUnscaledTime * .4))) * 9.);
    vec3 ghost = mix(car.rgb, vec3(.42, .9, 1.) * (light * 1.1 + car.a * .16), .84);
    outColor = vec4(ghost + vec3(.35, .75, .85) * (swipe * car.a), car.a) * (tint.a * .8);
}
