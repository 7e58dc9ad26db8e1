using System.Text;

namespace Vantor.Localization;

/// <summary>Shows what players have typed: in a font of bounded size, without tags, control characters or endless names.</summary>
public static class UserTextFont
{
    const int LongestText = 64;
    const int MostCharacters = 256;
    const string Starters = " ?ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789._-";

    static Font font;

    public static Font? Font => font = font.OrNull() ?? Create()!;

    /// <summary>The text with a question mark in the place of everything that is unsafe or cannot be shown.</summary>
    public static string Prepare(string? value)
    {
        if (string.IsNullOrEmpty(value) || Font == null) return "";
        var safe = new StringBuilder();
        foreach (var rune in value.EnumerateRunes().Take(LongestText))
            safe.Append(CanShow(rune) ? rune.ToString() : "?");
        return safe.ToString();
    }

    public static void Apply(Text label, string value)
    {
        if (!label.IsAlive()) return;
        if (Font != null) label.Font = Font;
        label.Value = Prepare(value);
    }

    static bool CanShow(Rune rune)
    {
        if (rune.Value is < ' ' or '<' or '>' || rune == Rune.ReplacementChar) return false;
        return font.Find(rune.Value) != null || (font.GlyphCount < MostCharacters && font.TryAdd(rune.Value));
    }

    static Font? Create()
    {
        if (Assets.Load<Typeface>("Fonts/Oxanium-ExtraBold") is not { } face) return null;
        var created = new Font(face, new FontSettings { pointSize = 32, padding = 4, pageSize = 512, mostPages = 1 });
        created.Name = "Bounded player names";
        created.Add(Starters);
        return created;
    }
}
