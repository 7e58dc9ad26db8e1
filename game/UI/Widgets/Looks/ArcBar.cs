namespace Vantor.UI.Widgets;

/// <summary>Progress along a ring that touches the edge of its rect. Angles are degrees clockwise from the top.</summary>
public sealed class ArcBar : Graphic
{
    [Authored] float value = 1f;
    [Authored] float from, to = 360f, width = 9f;
    [Authored] Color trackColor;

    /// <summary>0 to 1.</summary>
    public float Value { get => value; set => Change(ref this.value, Maths.Clamp01(value)); }

    protected override void BuildMesh(UiMesh mesh)
    {
        var rect = Rect.Local;
        float radius = (Math.Min(rect.Width, rect.Height) - width) / 2f;
        if (value < 1f) mesh.Arc(rect.Center, radius, width, from, to, trackColor);
        mesh.Arc(rect.Center, radius, width, from, Maths.Lerp(from, to, value), Color);
    }
}
