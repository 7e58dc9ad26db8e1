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
            inTag = letters[i] == '<' || (inTag && letters[i] != '>');
            if (!inTag) letters[i] = char.ToUpperInvariant(letters[i]);
        }
        return new string(letters);
    }
}
