/*
 * Lets tests put templates on a canvas and touch them. Show writes the XML into the test's own
 * content, loads it and instantiates it; Tap and Drag then send pointer input through Touch, which
 * runs a frame after each.
 */
using Vantor.Engine.UI;

namespace Vantor.Tests;

/// <summary>A canvas whose units are screen pixels, and fingers that reach it the way the window's do: one frame for each step.</summary>
public abstract class CanvasTest : SceneTest
{
    /// <summary>
    /// Numbers the templates, so that a second Show doesn't get the asset loaded for the first.
    /// </summary>
    int files;

    protected CanvasTest()
    {
        // Replaces the size set by SceneTest, before the canvas is created.
        Screen.Size = new Int2(1080, 2160);
        Canvas = Canvas.Create("Canvas");
    }

    protected Canvas Canvas { get; }

    protected static void Touch(PointerAction action, Vector2 position, int id = 0)
    {
        Input.SendPointer(new PointerInput(id, action, position));
        GameLoop.Advance();
    }

    protected static Vector2 Middle(Node node) => node.Rect().ScreenRect.Center;

    protected static void Tap(Node node) => Drag(Middle(node), Vector2.Zero, steps: 0);

    protected static void Drag(Vector2 from, Vector2 by, int steps = 5)
    {
        Touch(PointerAction.Down, from);
        // Dragging by 100 in 5 steps moves to 20, 40, 60, 80 and 100, then lifts at 100: seven
        // frames in all. With 0 steps the loop is skipped, so nothing is divided by zero and a tap
        // remains.
        for (int step = 1; step <= steps; step++)
            Touch(PointerAction.Move, from + by * step / steps);
        Touch(PointerAction.Up, from + by);
    }

    protected static void AssertNear(Vector2 expected, Vector2 actual, float tolerance = 0.01f) =>
        Assert.True(Vector2.Distance(expected, actual) <= tolerance, $"Expected {expected}, not {actual}.");

    protected static void AssertNear(Rect expected, Rect actual)
    {
        AssertNear(expected.Min, actual.Min);
        AssertNear(expected.Max, actual.Max);
    }

    /// <summary>Puts a template on the canvas and runs one frame.</summary>
    protected Node Show(string xml)
    {
        string path = $"Tests/Screen{files++}";
        WriteContent(path + ".xml", xml);
        var root = Assets.Load<Template>(path)!.Instantiate(Canvas.Node);
        GameLoop.Advance();
        return root;
    }
}
