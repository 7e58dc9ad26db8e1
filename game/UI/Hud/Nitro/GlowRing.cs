namespace Vantor.UI.Hud;

/// <summary>A band outside its round rect for a shader to paint: u runs clockwise from the top, v outward.</summary>
public sealed class GlowRing : Graphic
{
    const int Segments = 48;
    const float SoftEnd = 0.05f;    // of the way round

    [Authored] float width = 36f, fillAmount = 1f;

    /// <summary>The share of the way round that is drawn.</summary>
    public float FillAmount { get => fillAmount; set => Change(ref fillAmount, Maths.Clamp01(value)); }

    protected override void BuildMesh(UiMesh mesh)
    {
        float open = Maths.Clamp01((1f - fillAmount) / SoftEnd);    // a whole ring has no ends
        for (int i = 0; i <= Segments; i++)
        {
            float share = fillAmount * i / Segments;
            float cut = open * (1f - Maths.Clamp01(Math.Min(share, fillAmount - share) / SoftEnd));
            Color shade = Color.Faded(1f - cut);
            Vector2 outward = GaugeDialArc.Direction(share * 360f), foot = Rect.Local.Center + outward * Rect.Width / 2f;
            int inner = mesh.Add(foot, shade, new Vector2(share, 0f));
            mesh.Add(foot + outward * width, shade, new Vector2(share, 1f));
            if (i > 0) mesh.AddQuad(inner - 2, inner - 1, inner + 1, inner);
        }
    }
}
