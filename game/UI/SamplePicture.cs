namespace Vantor.UI;

/// <summary>
/// Names what the picture tool shows in the raw image on its node, in the words of that tool: "road:vuzezad-s1+250 --time night".
/// It stands for a picture that a screen renders or loads when it runs, and does nothing in the game.
/// </summary>
public sealed class SamplePicture : Component
{
    [Authored] public string subject = "";
}
