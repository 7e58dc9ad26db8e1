namespace Vantor.UI.Online;

/// <summary>Writes drivers' handles, the four digits small and grey. Nothing in a name is ever read as a tag.</summary>
public static class DriverNameText
{
    const string TagStyle = "<size=70%>";

    public static string Of(string? handle)
    {
        string name = DriverHandle.NameOf(handle), tag = handle?[name.Length..] ?? "";
        string shown = UserTextFont.Prepare(name.ToUpperInvariant());
        return tag == "" ? shown : $"{shown}{TagStyle}<color=#8FA3B4>{UserTextFont.Prepare(tag)}</color></size>";
    }

    /// <summary>A long name gives up its digits before it is cut short.</summary>
    /// <param name="prepared">From <see cref="Of"/>, or a text of the game's own.</param>
    public static void Show(Text label, string prepared)
    {
        if (label == null) return;
        if (UserTextFont.Font is { } font) label.Font = font;
        label.Value = prepared;
        int tag = prepared?.LastIndexOf(TagStyle, StringComparison.Ordinal) ?? -1;
        if (tag > 0 && label.PreferredWidth * label.MinimumSize / label.FontSize > label.Rect.Width) label.Value = prepared![..tag];
    }
}
