namespace Vantor.UI.Widgets;

/// <summary>Progress as a leaning bar, or as a row of pips: what one has in the graphic's colour, what one could have fainter.</summary>
public sealed class LeaningBar : Graphic
{
    [Authored] float value, potential;
    [Authored] Color trackColor = Color.FromRgb(0x8CBED6, 0.16f), potentialColor = Color.FromRgb(0x8CD2F0, 0.26f);

    // With pips, the value and the potential are rounded to whole ones.
    [Authored] int pips;
    [Authored] float pipGap = 4f;

    // Grows from the right, as the left one of two bars that face each other.
    [Authored] bool mirrored;

    /// <summary>0 to 1, as is <see cref="Potential"/>.</summary>
    public int Pips => pips;
    public float Value { get => value; set => Change(ref this.value, Maths.Clamp01(value)); }

    public float Potential { get => potential; set => Change(ref potential, Maths.Clamp01(value)); }

    protected override void BuildMesh(UiMesh mesh)
    {
        if (pips <= 0)
        {
            Add(mesh, 0f, 1f, trackColor);
            AddShare(mesh, potential, potentialColor);
            AddShare(mesh, value, Color);
            return;
        }

        float gap = pipGap / Math.Max(Rect.Width, 1f), step = (1f + gap) / pips;
        for (int pip = 0; pip < pips; pip++)
        {
            float middle = ((mirrored ? pips - 1 - pip : pip) + 0.5f) / pips;
            Add(mesh, pip * step, (pip + 1) * step - gap, middle < value ? Color : middle < potential ? potentialColor : trackColor);
        }
    }

    void AddShare(UiMesh mesh, float share, Color color) => Add(mesh, mirrored ? 1f - share : 0f, mirrored ? 1f : share, color);

    void Add(UiMesh mesh, float from, float to, Color color)
    {
        if (to <= from) return;
        var rect = Rect.Local;
        float shift = rect.Height * Text.Lean, length = rect.Width - shift;
        var outline = Convex.Leaning(rect with { X = rect.X + from * length, Width = (to - from) * length + shift });
        mesh.Fill(outline.Points, color);
    }
}
