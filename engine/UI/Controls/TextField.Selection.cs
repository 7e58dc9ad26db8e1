/*
 * Keeps the marked span of the text field as an anchor beside the caret, and handles the shortcuts
 * and the bar that depend on it. PlaceCaret calls ShowSelection after each move, so code here only
 * sets the anchor and moves the caret.
 */
namespace Vantor.Engine.UI;

// What is marked lies between the caret and the anchor. Typing takes its place.
public sealed partial class TextField
{
    const string SelectionName = "Selection";
    const float SelectionAlpha = 0.3f;

    Image? selectionBar;
    int anchor;

    // With the right Alt key, Control is part of typing a letter on some keyboards.
    static bool IsShortcutHeld => !Input.IsDown(Key.RightAlt) && (Input.IsDown(Key.LeftControl) || Input.IsDown(Key.RightControl)
        || Input.IsDown(Key.LeftSystem) || Input.IsDown(Key.RightSystem));

    static bool IsShiftHeld => Input.IsDown(Key.LeftShift) || Input.IsDown(Key.RightShift);

    /// <summary>
    /// The anchor may lie on either side of the caret: anchor 5 and caret 2 mark 2 up to but not
    /// including 5, three chars.
    /// </summary>
    int SelectionStart => Math.Min(anchor, caret);
    int SelectionEnd => Math.Max(anchor, caret);
    int SelectedLength => SelectionEnd - SelectionStart;

    public void SelectAll()
    {
        anchor = 0;
        MoveCaret(text.Length, selects: true);
    }

    /// <summary>
    /// Replace ends in MoveCaret, which collapses the selection at its start; with nothing marked
    /// it returns without raising Changed.
    /// </summary>
    void RemoveSelected() => Replace(SelectionStart, SelectionEnd, "");

    void PressShortcut(string letter)
    {
        if (letter == "A") SelectAll();
        else if (letter == "V") Paste(Window.Clipboard);
        else if (letter is "C" or "X" && SelectedLength > 0)
        {
            // Copied before the removal, which collapses the span that is read here.
            Window.Clipboard = text[SelectionStart..SelectionEnd];
            if (letter == "X") RemoveSelected();
        }
    }

    void ShowSelection()
    {
        bool shown = IsFocused && SelectedLength > 0;
        // The bar is made at the first selection; from then on it is hidden by its alpha.
        if (selectionBar == null && !shown) return;
        selectionBar ??= (label.Node.Find(SelectionName) ?? new Node(SelectionName, label.Node)).GetOrAdd<Image>();
        selectionBar.Color = label.Color;
        selectionBar.Alpha = shown ? SelectionAlpha : 0f;
        (float from, float to) = (XOf(SelectionStart), XOf(SelectionEnd));
        selectionBar.Rect.Size = new Vector2(to - from, label.FontSize * CaretHeightEms);
        selectionBar.Rect.LocalPosition = new Vector2((from + to) / 2f, label.TextBox.Center.Y);
    }
}
