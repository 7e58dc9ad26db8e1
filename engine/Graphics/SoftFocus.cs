namespace Vantor.Engine;

/// <summary>Blurs the 3D picture. It is drawn small then, and so costs less than a sharp one.</summary>
internal static class SoftFocus
{
    // A blurred picture needs no more, however large the screen.
    const int MostHeight = 270;

    static readonly ShaderId picture = "_MainTex", step = "_Step";
    static readonly PropertyBlock block = new();
    static RenderTexture? across, soft;

    // A bell curve over thirteen pixels, first across and then up.
    static readonly Material blur = new(ShaderReader.Parse("Engine/SoftFocus.shader", """
        tag Broad always
        cull off
        texture _MainTex
        vector _Step
        #common
        #vertex
        void main() { gl_Position = vec4(aPosition.xy, 0., 1.); }
        #fragment
        ivec2 at, last;
        vec3 pair(int distance)
        {
            ivec2 away = ivec2(_Step.xy) * distance;
            return texelFetch(_MainTex, min(at + away, last), 0).rgb + texelFetch(_MainTex, max(at - away, ivec2(0)), 0).rgb;
        }
        void main()
        {
            at = ivec2(gl_FragCoord.xy);
            last = textureSize(_MainTex, 0) - 1;
            outColor = vec4(.137 * texelFetch(_MainTex, at, 0).rgb + .130 * pair(1) + .110 * pair(2) + .083 * pair(3)
                + .056 * pair(4) + .034 * pair(5) + .0185 * pair(6), 1.);
        }
        """));

    /// <summary>The size at which the cameras then draw.</summary>
    public static Int2 PictureSize => Int2.Round(Vector2.Max((Vector2)Screen.Size * MathF.Min(1f, (float)MostHeight / Screen.Size.Y), Vector2.One));

    public static RenderTexture Of(RenderTexture sharp) => Pass(Pass(sharp, ref across, Vector2.UnitX), ref soft, Vector2.UnitY);

    static RenderTexture Pass(RenderTexture source, ref RenderTexture? target, Vector2 direction)
    {
        RenderTexture result = Graphics.Fit(ref target, source.SizeOf(0));
        block.Set(picture, source);
        block.Set(step, direction);
        Graphics.DrawInto(result, null, static () =>
            Graphics.DrawNow(new DrawItem(ScreenPass.Triangle, blur, Matrix4x4.Identity) { Block = block }));
        return result;
    }
}
