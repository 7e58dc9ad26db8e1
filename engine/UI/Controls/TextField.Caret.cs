/*
 * Draws the caret of the text field and keeps it in view, and turns pixels into text indices.
 * Changes of text or caret pass through Show into PlaceCaret, which slides the label, then places
 * the caret bar, then the selection. XOf and IndexAt read the label's layout, so the label must
 * hold the current text before either is asked.
 */
namespace Vantor.Engine.UI;

public sealed partial class TextField
{
    const string CaretName = "Caret";
    const float CaretWidth = 3f, CaretHeightEms = 1.1f;
    const float BlinkSeconds = 1f;

    Image? caretBar;
    float caretMovedAt, slide;

    void MoveCaret(int index, bool selects = false)
    {
        (caret, caretMovedAt) = (index, Time.UnscaledNow);
        // Without selects the anchor follows the caret and the selection collapses; it must be set
        // before Show, which draws the selection from it.
        if (!selects) anchor = index;
        Show();
    }

    void Show()
    {
        label.Value = text;
        placeholder?.Enabled = text == "";
        if (IsRunning || caretBar != null) PlaceCaret();
    }

    void PlaceCaret()
    {
        // Without focus the offset is 0, which slides a long line back to its start.
        float x = IsFocused ? XOf(caret) : label.TextBox.XMin;
        SlideTo(x - label.TextBox.XMin);
        if (caretBar == null && !IsFocused) return;

        caretBar ??= (label.Node.Find(CaretName) ?? new Node(CaretName, label.Node)).GetOrAdd<Image>();
        caretBar.Color = label.Color;
        caretBar.Alpha = IsFocused && (Time.UnscaledNow - caretMovedAt) % BlinkSeconds < BlinkSeconds / 2f ? 1f : 0f;
        caretBar.Rect.Size = new Vector2(CaretWidth, label.FontSize * CaretHeightEms);
        caretBar.Rect.LocalPosition = new Vector2(x + CaretWidth / 2f, label.TextBox.Center.Y);
        ShowSelection();
    }

    // The label moves only as far as it must to keep the caret in sight.
    void SlideTo(float caretOffset)
    {
        // With a box 203 wide, room is 200: a caret at 250 and a slide of 0 give 50, and the label
        // moves 50 to the left.
        float room = label.TextBox.Width - CaretWidth;
        float wanted = Maths.Clamp(slide, caretOffset - room, caretOffset);
        wanted = Maths.Clamp(wanted, 0f, Math.Max(0f, label.Layout.Size.X + label.FontSize - room));
        label.Rect.Position += new Vector2(slide - wanted, 0f);
        slide = wanted;
    }

    float XOf(int index)
    {
        float x = label.TextBox.PointAt(new Vector2((int)label.Align / 2f)).X;
        foreach (ref var character in label.Layout.Characters)
        {
            if (character.SourceIndex >= index) return character.Origin.X;
            x = character.Origin.X + character.Advance;
        }
        return x;
    }

    int IndexAt(Vector2 pixel)
    {
        float x = label.Rect.ScreenToLocal(pixel).X;
        foreach (ref var character in label.Layout.Characters)
        {
            // The nearer gap wins: for a character at 10 with advance 8, x = 13 answers its own
            // index and x = 14 goes on to the next.
            if (x < character.Origin.X + character.Advance / 2f) return character.SourceIndex;
        }
        return text.Length;
    }
}
