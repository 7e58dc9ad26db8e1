namespace Vantor.UI.Popups;

/// <summary>The line of text that a popup asks for.</summary>
public sealed class PopupInputDefinition(
    string placeholder,
    string initialValue = "",
    int characterLimit = 0,
    Func<string, string?>? validator = null,
    Func<char, bool>? characterFilter = null,
    Font? previewFont = null,
    Action<string>? changed = null,
    Func<char, char>? characterMap = null,
    Func<string, string?>? readPasted = null)
{
    public string Placeholder { get; } = placeholder ?? "";
    public string InitialValue { get; } = initialValue ?? "";

    /// <summary>0 for any length.</summary>
    public int CharacterLimit { get; } = Math.Max(0, characterLimit);

    /// <summary>Given the trimmed text, it says what is wrong with it, or nothing.</summary>
    public Func<string, string?>? Validator { get; } = validator;

    public Func<char, bool>? CharacterFilter { get; } = characterFilter;

    /// <summary>With a font here, the message shows what is typed in it.</summary>
    public Font? PreviewFont { get; } = previewFont;

    public Action<string>? Changed { get; } = changed;
    public Func<char, char>? CharacterMap { get; } = characterMap;
    public Func<string, string?>? ReadPasted { get; } = readPasted;

    /// <summary>What the field makes of a character; the null character for one that it refuses.</summary>
    internal char Accept(char typed) => CharacterFilter?.Invoke(typed) == false ? '\0' : CharacterMap?.Invoke(typed) ?? typed;
}
