/*
 * Fills and places one corner note. Show writes the content and Place sets position, scale and
 * opacity, so a card can move or fade without being written again. The field severity carries the
 * colour from Show to ShadeGrade, which paints it into the grade's vertices whenever that mesh is
 * built.
 */
namespace Vantor.UI.Hud;

/// <summary>One corner note: the plaque, with the grade and the distance on it.</summary>
public sealed class CornerNoteCard : Component
{
    const float GradeTopWhite = 0.72f, DistanceWhite = 0.55f;

    [Authored] OpacityGroup group;
    [Authored] CornerNoteCardGraphic plaque;
    [Authored] Text grade, distance;
    [Authored] float gradeFontSize = 54f;

    Color severity;

    public UiRect Rect => field ??= Node.Rect();

    public void Show(in CornerNoteCardModel note)
    {
        plaque.SetCorner(note.Direction, note.Shape, note.Grade);
        Color color = CornerNoteArt.SeverityColor(note.Shape, note.Grade);
        // The colour sits in the mesh, and the text alone may not change: an acute corner of grade
        // 1 and one of grade 2 both read AC.
        if (color != severity) grade.MarkMeshDirty();
        severity = color;
        grade.Value = CornerNoteArt.GradeLabel(note.Shape, note.Grade);
        grade.FontSize = gradeFontSize * (CornerNoteArt.IsTwoLetter(note.Shape) ? CornerNoteArt.TwoLetterShare : 1f);
        distance.Tint = CornerNoteSettings.HighContrast ? CornerNoteArt.Ink : Color.Lerp(color, Color.White, DistanceWhite);
        // Below one metre the distance is left blank.
        if (note.DistanceM < 1) distance.Value = "";
        else HudText.ShowInt(distance, note.DistanceM, " m");
    }

    public void Place(Vector2 position, float scale, float alpha)
    {
        // A card that can't be seen is switched off altogether.
        Node.Active = alpha > 0.001f;
        (Rect.Position, Node.LocalScale, group.Alpha) = (position, new Vector3(scale), alpha);
    }

    /// <summary>Looks as another card does now, in its place.</summary>
    public void StandIn(CornerNoteCard other, in CornerNoteCardModel note)
    {
        Show(note);
        // One axis is enough, since Place scales all three alike.
        Place(other.Rect.Position, other.Node.LocalScale.X, other.group.Alpha);
    }

    /// <summary>
    /// Stops at zero, where Place also switches the card off.
    /// </summary>
    public void Fade(float by) => Place(Rect.Position, Node.LocalScale.X, MathF.Max(0f, group.Alpha - by));

    public void Clear() => plaque.Clear();

    protected override void OnCreate() => grade.MeshBuilt += ShadeGrade;

    void ShadeGrade(UiMesh mesh)
    {
        Color32 top = Color.Lerp(severity, Color.White, GradeTopWhite), bottom = severity;
        float middle = grade.TextBox.Center.Y;
        // Only the vertices are coloured; the blend between them makes the gradient, from nearly
        // white above the middle to the pure colour below.
        foreach (ref SlimVertex vertex in mesh.Vertices) vertex.Color = vertex.Position.Y > middle ? top : bottom;
    }
}
