/*
 * Rewrites text so that each pair of asterisks around an acceptable direction becomes a pair of
 * rich-text tags, while the rest, lone asterisks included, is copied unchanged; null gives an
 * empty string.
 */
using System.Text;

namespace Vantor.Story.Dialogue;

/// <summary>Sets the stage directions of a line, written between asterisks, small and grey.</summary>
public static class DialogueActionTags
{
    public const int MaxLength = 48;
    public const string Open = "<i><size=78%><color=#8FA3BD>", Close = "</color></size></i>";

    public static string Style(string text)
    {
        text ??= "";
        var styled = new StringBuilder();
        int copied = 0, opening = text.IndexOf('*');
        while (opening >= 0 && text.IndexOf('*', opening + 1) is >= 0 and var closing)
        {
            var span = text.AsSpan(opening + 1, closing - opening - 1);
            if (!IsDirection(span))
            {
                // The closing asterisk of a rejected span may open the next one: in "2 * 3 *nods*"
                // the span " 3 " fails for its spaces, and "nods" is still found.
                opening = closing;
                continue;
            }
            styled.Append(text, copied, opening - copied).Append(Open).Append(span).Append(Close);
            copied = closing + 1;
            opening = text.IndexOf('*', copied);
        }
        return styled.Append(text.AsSpan(copied)).ToString();
    }

    static bool IsDirection(ReadOnlySpan<char> span) =>
        span.Length is >= 1 and <= MaxLength && span.Trim().Length == span.Length && !span.ContainsAny("\r\n<>");
}
