/*
 * Loads a page's template, has WidgetPages fill it, runs the game for a while and captures the
 * picture. WidgetsBench shares Show, but advances the game itself.
 */
using Vantor.Audio;
using Vantor.Story;

namespace Vantor.Tools;

/// <summary>A page of the widgets' sheet, filled from a career at its middle and run for a second, or for "+seconds".</summary>
public sealed class WidgetsSubject : IPictureSubject
{
    public string Name => "widgets";
    public string Example => string.Join('|', WidgetPages.Names) + "[+0.5]";
    public Int2 Size => new(1080, 2160);

    public static Node Show(string page)
    {
        if (!WidgetPages.Names.Contains(page)) throw new UsageException($"There is no page of widgets \"{page}\".");
        if (!StorySave.HasProfile) PreparedSaves.Apply(PreparedSaves.Mid);
        RadioNowPlayingPresenter.SetSuppressed(true);
        Node root = ScreenStage.Show(Assets.Load<Template>("UI/Samples/Widgets/" + page));
        // Comes before Fill, which already reads a widget's rectangle on the Money page.
        Canvases.UpdateNow();
        WidgetPages.Fill(page, root);
        return root;
    }

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('+');
        Show(parts[0]);
        // "Money+0.5" runs half a second; "Money", "Money+x" and "Money+1+2" all fall back to one
        // second.
        GameLoop.AdvanceFor(parts is [_, var text] && float.TryParse(text, out float seconds) ? seconds : 1f);
        return Pictures.Capture();
    }
}
