using System.Text;

namespace Vantor.App;

/// <summary>Brings names and values into the one form that the journal holds.</summary>
public static class AnalyticsNames
{
    const int LongestValue = 100, LongestName = 40;

    public static string Safe(string? text) => string.IsNullOrWhiteSpace(text) ? "none" : Cut(text.Trim(), LongestValue);

    public static string SafeEventName(string name) => SafeName(name, "event_");

    public static string SafeParameterName(string name) => SafeName(name, "param_");

    public static string ToSnakeCase(string text)
    {
        if (string.IsNullOrWhiteSpace(text)) return "none";
        var snake = new StringBuilder();
        char previous = 'A';
        foreach (char letter in text)
        {
            bool startsWord = !char.IsLetterOrDigit(previous) || char.IsUpper(letter) && (char.IsLower(previous) || char.IsDigit(previous));
            if (char.IsLetterOrDigit(letter)) snake.Append(startsWord && snake.Length > 0 ? "_" : "").Append(char.ToLowerInvariant(letter));
            previous = letter;
        }
        return snake.ToString();
    }

    /// <summary>"main_menu" for MainMenuScreenView.</summary>
    public static string ScreenName(Type? screen)
    {
        if (screen == null) return "unknown";
        string ending = Array.Find(["ScreenView", "View"], ending => screen.Name.EndsWith(ending, StringComparison.Ordinal)) ?? "";
        return ToSnakeCase(screen.Name[..^ending.Length]);
    }

    public static string BalanceBand(int balance) => balance switch
    {
        < 1 => "zero",
        < 100 => "1_99",
        < 1_000 => "100_999",
        < 10_000 => "1k_9k",
        < 100_000 => "10k_99k",
        < 1_000_000 => "100k_999k",
        _ => "1m_plus",
    };

    static string SafeName(string name, string prefix)
    {
        string snake = ToSnakeCase(name);
        return Cut(snake is [var first, ..] && char.IsLetter(first) ? snake : prefix + snake, LongestName);
    }

    static string Cut(string text, int length) => text[..Math.Min(text.Length, length)];
}
