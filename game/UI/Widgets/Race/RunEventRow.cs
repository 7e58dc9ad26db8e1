namespace Vantor.UI.Widgets;

/// <summary>One line of a run's analysis: what happened, and where.</summary>
public sealed class RunEventRow : Component
{
    [Authored] Graphic marker;
    [Authored] Text label, detail;
    [Authored] Button button;

    public Button Button => button;

    public void Set(string what, string where, Color tone) => (marker.Color, label.Value, detail.Value) = (tone, what ?? "", where ?? "");
}
