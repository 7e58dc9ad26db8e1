using Vantor.Engine.UI;
using Vantor.Localization;
using Vantor.Save;

namespace Vantor.UI.Online;

/// <summary>Writes drivers' handles, the four digits small and grey. Nothing in a name is ever read as a tag.</summary>
public static class DriverNameText
{
    public static string Of(string handle)
    {
        string name = DriverHandle.NameOf(handle), tag = handle?[name.Length..] ?? "";
        string shown = UserTextFont.Prepare(name.ToUpperInvariant());
        return tag == "" ? shown : $"{shown}<size=70%><color=#8FA3B4>{UserTextFont.Prepare(tag)}</color></size>";
    }

    /// <param name="prepared">From <see cref="Of"/>, or a text of the game's own.</param>
    public static void Show(Text label, string prepared)
    {
        if (label == null) return;
        if (UserTextFont.Font is { } font) label.Font = font;
        label.Value = prepared;
    }
}
