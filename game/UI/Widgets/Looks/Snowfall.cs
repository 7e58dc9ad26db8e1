namespace Vantor.UI.Widgets;

/// <summary>Snow that falls through its rect, the near flakes larger and faster than the far ones.</summary>
public sealed class Snowfall : Graphic
{
    [Authored] int count = 90;
    [Authored] float smallest = 4f, largest = 15f;
    [Authored] float fallSpeed = 210f, sway = 34f;    // of the nearest flakes

    protected override void OnFrame() => MarkMeshDirty();

    protected override void BuildMesh(UiMesh mesh)
    {
        Rect area = Rect.Local;
        for (int i = 0; i < count; i++)
        {
            float near = (i + 0.5f) / count, depth = Maths.Lerp(0.35f, 1f, near), radius = Maths.Lerp(smallest, largest, near * near);
            float fallen = Maths.Repeat(RayGlow.Hash01(2 * i + 1) + Time.UnscaledNow * fallSpeed * depth / area.Height, 1f);
            float swayed = sway * depth * MathF.Sin(Time.UnscaledNow * 0.9f + i * 2.4f);
            // By chance: flakes set out in even steps fall into rows after a while.
            var place = new Vector2(area.XMin + RayGlow.Hash01(2 * i + 2) * area.Width + swayed, area.YMax - fallen * area.Height);
            mesh.FillDisc(place, radius, Color.Faded(Maths.Lerp(0.55f, 0.95f, near)), segments: 16);
        }
    }
}
