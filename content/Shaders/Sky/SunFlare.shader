# What the sun leaves in the lens: a thin streak behind the trees, and flat ghosts on the line through the picture's middle.
shader "Vantor/Sky/Sun Flare"
queue 3040
blend add
cull off
depthwrite off
vector _SunFlareDirection 0 0 1 1000
float _SunFlareCover 1
float _StreakIntensity .5
float _GhostIntensity .16
color _StreakColor #FFF0C0
color _GhostColor #FFD9A0

#common
#include "Sky.glsl"

varying vec2 vCorner;
flat varying vec4 vLight;   // w: the number of the quad

#vertex
void main()
{
    vec4 sun = uViewToClip * vec4(mat3(uWorldToView) * _SunFlareDirection.xyz, 1.);
    vec2 seen = sun.xy / max(sun.w, .001);
    float aspect = uViewToClip[1][1] / uViewToClip[0][0], quad = aUv1.x;
    float strength = step(.01, sun.w) * (1. - smoothstep(.75, 1.25, max(abs(seen.x), abs(seen.y)))) * _SunFlareCover;
    bool streak = quad < .5;
    vec2 middle = streak ? seen : seen * (quad < 1.5 ? .42 : quad < 2.5 ? -.18 : -.62);
    float size = quad < 1.5 ? .05 : quad < 2.5 ? .022 : .085;
    vec2 reach = streak ? vec2(1.5, .005) : vec2(size / aspect, size);
    vCorner = aPosition.xy;
    vLight = vec4(streak ? _StreakColor.rgb * _StreakIntensity : _GhostColor.rgb * _GhostIntensity * (quad < 2.5 ? 1. : .6), quad);
    // Over the road a ghost would look like a stray piece of the instruments.
    vLight.rgb *= strength * (streak ? 1. : saturate(middle.y * 4. + .6));

    // The streak belongs to the sky, so hills and trees hide it; the ghosts lie in the lens.
    gl_Position = strength > .004 ? vec4(middle + aPosition.xy * reach, streak ? .999999 : -.999, 1.) : vec4(0.);
}

#fragment
void main()
{
    float shape;
    if (vLight.w < .5)
    {
        float along = 1. - abs(vCorner.x);
        shape = along * along * along * (1. - abs(vCorner.y));
    }
    else
    {
        // Six blades.
        vec2 side = abs(vCorner);
        float radius = max(side.x * .866 + side.y * .5, side.y);
        shape = cut(.84, radius) * (.7 + .5 * cut(radius, .72));
    }
    outColor = vec4(vLight.rgb * shape, 0.);
}
