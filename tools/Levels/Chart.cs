/*
 * Gathers lines and labels on a canvas as large as the screen and turns them into a picture.
 * Create comes first, then any number of Line and Label calls, then Capture, which plays a frame
 * so that BuildMesh draws the gathered lines. Labels are nodes of their own and don't pass through
 * the list.
 */
using Vantor.UI.Widgets;

namespace Vantor.Tools;

/// <summary>A sheet to draw lines and labels on, measured in pixels from its lower left corner.</summary>
public sealed class Chart : Graphic
{
    public static readonly Color Paper = Color.Parse("#0A1A33"), Rule = Color.Parse("#1B3352"), Ink = Color.Parse("#C9D8E0");

    readonly List<(Vector2 From, Vector2 To, float Width, Color Color)> lines = [];

    public static Chart Create()
    {
        Canvas canvas = Canvas.Create("Chart");
        canvas.ReferenceSize = new Vector2(Screen.Size.X, Screen.Size.Y);
        var sheet = new Node("Sheet", canvas.Node);
        // With the pivot at zero, local positions count from the lower left corner.
        sheet.Rect().Pivot = Vector2.Zero;
        sheet.Rect().Fill();
        return sheet.Add<Chart>();
    }

    public void Line(Vector2 from, Vector2 to, float width, Color color) => lines.Add((from, to, width, color));

    public void Label(Vector2 centre, string words, float size, Color color)
    {
        var label = new Node("Label", Node);
        label.Rect().Set(Vector2.Zero, Vector2.Zero, centre, new Vector2(Screen.Size.X, 2f * size));
        Text text = label.Add(new Text { Value = words, FontSize = size, Color = color });
        (text.Align, text.VerticalAlign) = (TextAlign.Center, TextVerticalAlign.Middle);
    }

    public Texture Capture()
    {
        // Adding to the list doesn't mark the mesh, so without this the new lines could be
        // missing.
        MarkMeshDirty();
        GameLoop.Advance();
        return Pictures.Capture();
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        // The paper goes first, and later lines cover earlier ones.
        mesh.AddRect(Rect.Local, Paper);
        foreach (var (from, to, width, color) in lines) UiVectorMesh.AddLine(mesh, from, to, width, color, round: false);
    }
}
