using Vantor.UI;

namespace Vantor.Tools;

/// <summary>The radio's card comes at any moment with any song, and would cover what a script taps or a picture is about.</summary>
public sealed class RadioCardHider : Component
{
    public static void Install() => new Node("Radio card hider").Add<RadioCardHider>().Node.KeepAcrossScenes();

    protected override void OnLateFrame()
    {
        for (int i = Canvases.Running.Count - 1; i >= 0; i--)
        {
            if (Canvases.Running[i].SortingOrder == CanvasOrder.RadioCard) Canvases.Running[i].Enabled = false;
        }
    }
}
