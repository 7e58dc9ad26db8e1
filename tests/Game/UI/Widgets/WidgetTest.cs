/*
 * Gives widget tests short ways to load a kit template, read a label by its node's id and turn the
 * wheel over a node, while recording the cues played until Dispose.
 */
using Vantor.Audio;

namespace Vantor.Tests.UI;

/// <summary>A canvas with the kit's real templates on it, and the cues that were heard.</summary>
public abstract class WidgetTest : CanvasTest
{
    protected WidgetTest() => UIAudio.Played += Heard.Add;

    protected List<UICue> Heard { get; } = [];

    public override void Dispose()
    {
        // Left subscribed, the static event would keep filling the lists of finished tests.
        UIAudio.Played -= Heard.Add;
        base.Dispose();
    }

    protected T Kit<T>(string name, string attributes = "") where T : class =>
        Show($"""<Use src="UI/Kit/{name}" {attributes}/>""").FindInChildren<T>();

    protected static string TextOf(Component widget, string id) => widget.Node.FindDescendant(id).Get<Text>().Value;

    protected static void Wheel(Node over, float notchesUp)
    {
        Input.SendPointer(new PointerInput(Input.MouseId, PointerAction.Wheel, Middle(over), new Vector2(0, notchesUp)));
        GameLoop.Advance();
    }
}
