namespace Vantor.Engine;

/// <summary>The one pass that brings the 3D picture to the screen, smoothing its edges where it has no samples to average.</summary>
internal static class ScreenPass
{
    static readonly ShaderId picture = "_MainTex", texel = "_MainTexel", smoothEdges = "SMOOTH_EDGES";
    static readonly PropertyBlock block = new();
    static readonly Mesh triangle = CoveringTriangle();

    // On flat colours the brightness of four neighbours gives an edge's direction; two reads along it take the stairs away.
    static readonly Material plain = new(ShaderReader.Parse("Engine/ScreenPass.shader", """
        keywords SMOOTH_EDGES
        cull off
        texture _MainTex
        vector _MainTexel
        #common
        varying vec2 uv;
        #vertex
        void main()
        {
            uv = aUv0.xy;
            gl_Position = vec4(aPosition.xy, 0., 1.);
        }
        #fragment
        float brightness(vec3 colour) { return dot(colour, vec3(.30, .59, .11)); }
        float brightnessAt(vec2 at) { return brightness(texelFetch(_MainTex, ivec2(clamp(at, vec2(0.), _MainTexel.zw - 1.)), 0).rgb); }
        void main()
        {
            vec3 colour = textureLod(_MainTex, uv, 0.).rgb;
        #ifdef SMOOTH_EDGES
            vec2 at = uv * _MainTexel.zw;
            vec4 around = vec4(brightnessAt(at + vec2(1., 0.)), brightnessAt(at - vec2(1., 0.)),
                brightnessAt(at + vec2(0., 1.)), brightnessAt(at - vec2(0., 1.)));
            vec4 contrast = abs(around - brightness(colour));
            float edge = smoothstep(.03, .10, max(max(contrast.x, contrast.y), max(contrast.z, contrast.w)));
            vec2 along = vec2(around.w - around.z, around.x - around.y);
            along *= _MainTexel.xy * .95 / max(max(abs(along.x), abs(along.y)), 1e-4);
            vec3 beside = textureLod(_MainTex, uv + along, 0.).rgb + textureLod(_MainTex, uv - along, 0.).rgb;
            colour = mix(colour, beside * .5, edge * .66);
        #endif
            outColor = vec4(colour, 1.);
        }
        """));

    public static DrawItem Showing(Texture source, Material? effect, Smoothing smoothing)
    {
        plain.SetKeyword(smoothEdges, smoothing == Smoothing.EdgePass);
        block.Set(picture, source);
        block.Set(texel, new Vector4(1f / source.Width, 1f / source.Height, source.Width, source.Height));
        return new DrawItem(triangle, effect.OrNull() ?? plain, Matrix4x4.Identity) { Block = block };
    }

    // Positions are in clip space.
    static Mesh CoveringTriangle()
    {
        var builder = new MeshBuilder();
        int Corner(float u, float v) => builder.AddVertex(new Vector3(2 * u - 1, 2 * v - 1, 0), uv: new Vector2(u, v));
        builder.AddTriangle(Corner(0, 0), Corner(0, 2), Corner(2, 0));
        return builder.ToMesh("Screen");
    }
}
