/*
 * Draws two joined quads whose alpha falls from the left edge to zero at a share of the width. Set
 * changes that reach, the strength and the colour, and switches the graphic off when nothing would
 * be seen.
 */
namespace Vantor.UI.Widgets;

/// <summary>A wash of colour from the left edge that fades out along its length.</summary>
public sealed class UiFadeBar : Graphic
{
    const float Faintest = 0.001f, KneeShare = 0.4f, KneeAlpha = 0.45f;

    [Authored] float reach = 0.5f, strength = 1f;

    public void Set(Color tint, float share, float alpha)
    {
        Change(ref reach, Maths.Clamp01(share));
        Change(ref strength, Maths.Clamp01(alpha));
        Color = tint;
        Enabled = strength > Faintest && reach > Faintest;
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        var rect = Rect.Local;
        if (rect.Width <= 1f || rect.Height <= 1f) return;

        // Alpha drops to 0.45 at 40 percent of the reach, where an even fade would still have 0.6.
        // Each step adds a pair of vertices, one on either long edge, which the quads below join
        // by index.
        foreach (var (along, alpha) in (ReadOnlySpan<(float, float)>)[(0f, 1f), (KneeShare, KneeAlpha), (1f, 0f)])
        {
            mesh.Add(rect.PointAt(new Vector2(along * reach, 0f)), Color.Faded(alpha * strength));
            mesh.Add(rect.PointAt(new Vector2(along * reach, 1f)), Color.Faded(alpha * strength));
        }

        mesh.AddQuad(0, 1, 3, 2);
        mesh.AddQuad(2, 3, 5, 4);
    }
}
