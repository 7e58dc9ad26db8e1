namespace Vantor.UI.Widgets;

/// <summary>
/// A glow with rays whose look and motion are all its shader's: the mesh is one quad and a placeholder for each ray. It fades in and
/// out on unscaled time, and draws nothing with another shader's material.
/// </summary>
public abstract class RayGlow : Graphic
{
    [Authored] float fadeInSeconds = 0.11f, fadeOutSeconds = 0.18f;
    [Authored] protected bool highlighted;

    float screenScale = 1f;

    public bool Highlighted => highlighted;
    public float Visibility { get; protected set; }

    protected abstract bool IsLit { get; }

    /// <summary>What the white mesh is multiplied by at full visibility.</summary>
    protected virtual Color Light => Color;

    public virtual void SetHighlighted(bool value, bool immediate = false)
    {
        highlighted = value;
        if (immediate) Show(IsLit ? 1f : 0f);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Touchable = false;
        Show(IsLit ? 1f : 0f);
    }

    protected override void OnDisable() => Visibility = 0f;

    protected override void OnFrame()
    {
        UiShaderClock.Tick();
        float seconds = Math.Max(0.01f, IsLit ? fadeInSeconds : fadeOutSeconds);
        Show(Maths.MoveTowards(Visibility, IsLit ? 1f : 0f, Time.UnscaledFrame / seconds));
    }

    protected override void OnLateFrame()
    {
        if (Visibility > 0f) Change(ref screenScale, Node.Scale.X);
    }

    protected void Show(float visibility) => (Visibility, Tint) = (visibility, Light.Faded(visibility));

    protected bool CanDrawWith(string shaderName) => Material?.Shader.FullName == shaderName && Rect.Width > 0.01f && Rect.Height > 0.01f;

    /// <param name="picture">The part of the texture that lies on the rect.</param>
    protected void AddGlowAndRays(UiMesh mesh, float padding, int rays, float jitter, Rect picture)
    {
        ReadOnlySpan<Vector2> corners = [Vector2.Zero, Vector2.UnitY, Vector2.One, Vector2.UnitX];
        var rect = Rect.Local;
        var half = rect.Size / 2f;
        var vertex = new UiVertex { Color = Color32.White, Uv2 = new Vector4(picture.Min, picture.XMax, picture.YMax) };
        foreach (var corner in corners)
        {
            var point = rect.Grown(padding).PointAt(corner);
            var uv = picture.PointAt((point - rect.Min) / Vector2.Max(rect.Size, Vector2.One));
            mesh.Add(vertex with
            {
                Position = new Vector3(point, 0f),
                Uv0 = new Vector4(point - rect.Center, half.X, half.Y),
                Uv1 = new Vector4(uv, 0f, 0f),
            });
        }

        // The shader gets positions in pixels, so it must be told the half width and the size of a unit apart from them.
        vertex.Position = new Vector3(rect.Center, half.X);
        vertex.Uv3 = new Vector4(half.X, screenScale, 0f, 0f);
        for (int ray = 0; ray < rays; ray++)
        {
            float phase = Maths.Repeat((ray + 0.5f + (Hash01(1 + 7 * ray) - 0.5f) * jitter) / rays, 1f);
            foreach (var corner in corners)
                mesh.Add(vertex with { Uv0 = new Vector4(corner.X, 2f * corner.Y - 1f, phase, -Math.Max(half.Y, 0.001f)) });
        }

        for (int first = 0; first < mesh.VertexCount; first += 4)
            mesh.AddQuad(first, first + 1, first + 2, first + 3);
    }

    internal static float Hash01(int seed)
    {
        uint x = (uint)seed;
        x = (x ^ (x >> 16)) * 0x7FEB352D;
        x = (x ^ (x >> 15)) * 0x846CA68B;
        return ((x >> 16) ^ (x & 0xFFFFFF)) / 16777215f;
    }
}
