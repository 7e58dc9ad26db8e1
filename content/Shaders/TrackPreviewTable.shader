# The ruled table under a pass's model, which fades out round it. uv0 runs across the table.
shader "Vantor/Track Preview Table"
queue 2990
blend alpha
cull off
depthwrite off
color _Color #5CC4F0

#common
varying vec2 vAt;           // from -1 to 1

#vertex
void main()
{
    vAt = aUv0.xy * 2. - 1.;
    gl_Position = clipPoint(worldPoint(aPosition));
}

#fragment
float rule(vec2 cells, float width)
{
    vec2 pixels = (.5 - abs(fract(cells) - .5)) / fwidth(cells);
    return clamp(width - min(pixels.x, pixels.y), 0., 1.);
}
void main()
{
    float near = clamp(1. - dot(vAt, vAt), 0., 1.);
    outColor = vec4(_Color.rgb, near * (.05 + .13 * rule(vAt * 12., 1.) + .2 * rule(vAt * 3., 1.5)));
}
