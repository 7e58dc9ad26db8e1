/*
 * Shapes captions that may contain markup tags. Both methods walk the text once and track whether
 * they are inside a tag, so that tags stay whole.
 */
namespace Vantor.UI.Popups;

public static class PopupText
{
    /// <summary>Capitals, but for what stands within tags.</summary>
    public static string Upper(string text)
    {
        char[] letters = (text ?? "").ToCharArray();
        bool inTag = false;
        for (int i = 0; i < letters.Length; i++)
        {
            // "Pay <b>now</b>" becomes "PAY <b>NOW</b>".
            inTag = letters[i] == '<' || (inTag && letters[i] != '>');
            if (!inTag) letters[i] = char.ToUpperInvariant(letters[i]);
        }
        return new string(letters);
    }

    /// <summary>Breaks a caption before its price, or else at the blank nearest its middle.</summary>
    public static string InTwoLines(string text)
    {
        var blanks = new List<(int Index, int LettersBefore)>();
        (int letters, bool inTag) = (0, false);
        for (int i = 0; i < text.Length; i++)
        {
            if (text[i] == '\n') return text;
            if (!inTag && text[i] == ' ') blanks.Add((i, letters));
            inTag = text[i] == '<' || (inTag && text[i] != '>');
            if (!inTag && text[i] != '>') letters++;
        }
        if (blanks.Count == 0) return text;
        // A blank right before a tag scores -1 and wins. Otherwise "GET MORE COINS", with 14
        // letters counting blanks, scores 8 and 2 for its blanks and breaks before "COINS". The
        // first of equals wins.
        int at = blanks.MinBy(blank => text.AsSpan(blank.Index + 1).StartsWith('<') ? -1 : Math.Abs(2 * blank.LettersBefore - letters)).Index;
        return $"{text[..at]}\n{text[(at + 1)..]}";
    }
}
