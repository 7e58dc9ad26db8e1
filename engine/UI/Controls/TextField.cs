using System.Text.RegularExpressions;

namespace Vantor.Engine.UI;

/// <summary>One line that the player types into. Put its label, aligned left, below a <see cref="RectClip"/>: a long line slides.</summary>
public sealed partial class TextField : Control, ISelectionHandler
{
    const int LongestPaste = 1000;

    [Authored] Text label = null!;
    [Authored(Optional = true)] Graphic? placeholder;
    [Authored] string text = "";
    [Authored] int characterLimit;

    /// <summary>An index into <see cref="Value"/>, never between the halves of a surrogate pair.</summary>
    int caret;

    public event Action<string>? Changed;

    /// <summary>The player has pressed enter; the field then lets go of the keyboard.</summary>
    public event Action<string>? Submitted;

    public event Action? Focused, Blurred;

    /// <summary>Given the text so far, the place and a typed character: answers the character to insert, or 0 to refuse it.</summary>
    public Func<string, int, char, char>? Validate { get; set; }

    /// <summary>Finds what is wanted in a text from the clipboard, which may be a whole message; null takes it as it is.</summary>
    public Func<string, string?>? ReadPasted { get; set; }

    /// <summary>For lettering rather than a name: letters that are picked on the screen stay capitals.</summary>
    public bool KeepsCapitals { get; set; }

    public Text Label => label;
    public Graphic? Placeholder => placeholder;
    public bool IsFocused { get; private set; }

    /// <summary>0 for no limit.</summary>
    public int CharacterLimit { get => characterLimit; set => characterLimit = Math.Max(0, value); }

    public string Value
    {
        get => text;
        set
        {
            string before = text;
            SetWithoutNotice(value);
            if (text != before) Changed.Raise(text);
        }
    }

    public void SetWithoutNotice(string? value)
    {
        value ??= "";
        if (characterLimit > 0 && value.Length > characterLimit)
            value = value[..(char.IsLowSurrogate(value[characterLimit]) ? characterLimit - 1 : characterLimit)];
        (text, caret, anchor) = (value, value.Length, value.Length);
        Show();
    }

    /// <summary>
    /// Types the first line of a text at the caret, as far as the limit and <see cref="Validate"/> let it. Blanks round it are left out, and
    /// the invisible marks that other programs set there for the direction of writing.
    /// </summary>
    public void Paste(string pasted)
    {
        pasted = ReadPasted?.Invoke(pasted) ?? pasted;
        pasted = Regex.Replace(pasted, @"^[\s\p{Cf}]+|[\s\p{Cf}]+$", "");
        foreach (var rune in pasted.EnumerateRunes().TakeWhile(rune => rune.Value is not ('\n' or '\r')).Take(LongestPaste))
            Insert(rune.ToString());
    }

    /// <summary>Takes the keyboard; on a touch screen that opens it.</summary>
    public void Focus()
    {
        if (IsUsable) Pointers.Selected = Node;
    }

    public void Blur()
    {
        if (Pointers.Selected == Node) Pointers.Selected = null;
        SetFocus(false);
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!IsFocused) return;
        if (pointer.ClickCount > 1) SelectAll();
        else MoveCaret(IndexAt(pointer.Position), IsShiftHeld);
    }

    void ISelectionHandler.OnSelected() => SetFocus(true);

    void ISelectionHandler.OnDeselected() => SetFocus(false);

    protected override void OnEnable()
    {
        base.OnEnable();
        label.RichText = label.Wrap = false;
        SetWithoutNotice(text);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Blur();
    }

    protected override void OnFrame()
    {
        if (IsFocused && !IsUsable) Blur();
        if (!IsFocused) return;
        foreach (var rune in Input.TypedText.EnumerateRunes())
            Insert(rune.ToString());
        foreach (var key in Input.Strokes)
            Press(key);
        PlaceCaret();
    }

    // Last, so that whoever else takes the key for the way back sees in this frame that somebody was typing.
    protected override void OnLateFrame()
    {
        if (IsFocused && Input.WasPressed(Key.Escape)) Blur();
    }

    void SetFocus(bool focused)
    {
        if (IsFocused == focused) return;
        IsFocused = Input.WantsText = focused;
        MoveCaret(text.Length);
        (focused ? Focused : Blurred).Raise();
    }

    void Insert(string typed)
    {
        if (Validate != null) typed = string.Concat(typed.Select(character => Validate(text, caret, character)));
        if (typed.Any(char.IsControl) || (characterLimit > 0 && text.Length - SelectedLength + typed.Length > characterLimit)) return;
        if (typed != "") Replace(SelectionStart, SelectionEnd, typed);
    }

    void Press(Key key)
    {
        switch (key)
        {
            case Key.Backspace:
                if (SelectedLength > 0) RemoveSelected();
                else Replace(Step(-1), caret, "");
                break;
            case Key.Delete:
                if (SelectedLength > 0) RemoveSelected();
                else Replace(caret, Step(1), "");
                break;
            case Key.Left or Key.Right when SelectedLength > 0 && !IsShiftHeld:
                MoveCaret(key == Key.Left ? SelectionStart : SelectionEnd);
                break;
            case Key.Left or Key.Right:
                MoveCaret(Step(key == Key.Left ? -1 : 1), IsShiftHeld);
                break;
            case Key.Home or Key.End:
                MoveCaret(key == Key.Home ? 0 : text.Length, IsShiftHeld);
                break;
            // Out of the text, to the buttons or the list beside it.
            case Key.Down:
                Blur();
                KeyCursor.Wake();
                break;
            // Not for a key that is held down since it opened the field.
            case Key.Enter when IsFocused && Input.WasPressed(key):
                Blur();
                Submitted.Raise(text);
                break;
            default:
                if (IsShortcutHeld) PressShortcut(Input.LabelOf(key));
                break;
        }
    }

    int Step(int direction)
    {
        int index = Math.Clamp(caret + direction, 0, text.Length);
        return index > 0 && index < text.Length && char.IsLowSurrogate(text[index]) ? index + direction : index;
    }

    void Replace(int from, int to, string inserted)
    {
        if (from == to && inserted == "") return;
        text = text[..from] + inserted + text[to..];
        MoveCaret(from + inserted.Length);
        Changed.Raise(text);
    }
}
