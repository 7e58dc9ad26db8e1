using Vantor.UI.Animation;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Framework;

/// <summary>
/// Letters on the screen, for whoever has only a gamepad in hand when a name or a code is asked for. They can be tapped too; a tap beside
/// them or a real key puts them away.
/// </summary>
public sealed class LetterKeys : Component
{
    const string Letters = "1234567890QWERTYUIOPASDFGHJKL_ZXCVBNM#";

    [Authored] ShownFade panel;
    [Authored] Node grid;
    [Authored] Template keyTemplate;
    [Authored] Button spaceKey, deleteKey, doneKey;

    TextField field;

    public static bool IsOpen { get; private set; }

    static bool PadInHand => Input.LastDevice == InputDevice.Gamepad;

    protected override void OnCreate()
    {
        foreach (char letter in Letters) AddKey(letter);
        spaceKey.BindWithSound(() => field.Value += " ");
        deleteKey.BindWithSound(() => field.Value = field.Value.Length > 0 ? field.Value[..^1] : "");
        doneKey.BindWithSound(Close);
    }

    protected override void OnDisable() => IsOpen = false;

    protected override void OnFrame()
    {
        if (field == null)
        {
            if (PadInHand && Input.WantsText && Pointers.Selected?.Get<TextField>() is { } asking) Open(asking);
        }
        else if (!field.IsAlive() || !field.IsUsable) Close();
        else if (HasLeft())
        {
            // The keyboard writes from the next key on.
            foreach (Key key in Input.Strokes)
            {
                if (Input.LabelOf(key) is [var letter]) Write(letter);
            }
            Close();
        }
        else if (field.IsFocused) field.Blur();    // the popup hands it the keyboard again once it has arrived
    }

    // Last, so that the way back leads in this frame no further than out of the keys.
    protected override void OnLateFrame()
    {
        if (field != null && Input.WasPressed(PadButton.East)) Close();
    }

    bool HasLeft()
    {
        foreach (PointerInput pointer in Input.Pointers)
        {
            if (!PadInHand && pointer.Action == PointerAction.Down && !panel.Node.Rect().Contains(pointer.Position)) return true;
        }
        return Input.LastDevice == InputDevice.Keys;
    }

    void Write(char letter) => field.Paste($"{(field.KeepsCapitals || field.Value == "" ? letter : char.ToLowerInvariant(letter))}");

    void AddKey(char letter)
    {
        Button key = keyTemplate.Instantiate<Button>(grid);
        key.Node.FindInChildren<Text>()!.Value = key.Node.Name = $"{letter}";
        key.BindWithSound(() => Write(letter));
    }

    /// <summary>The field lets go of the keyboard, so that the arrows walk over the letters.</summary>
    void Open(TextField asking)
    {
        field = asking;
        field.Blur();
        IsOpen = true;
        panel.SetShown(true);
        Node first = grid.FindDescendant("Q")!;
        // Later, to what has asked. From a popup's field the way leads on to its answer.
        if (KeyCursor.Target != asking.Node || PopupService.Instance?.IsOpen != true) KeyCursor.ComeBack();
        KeyCursor.Wake(first);
    }

    void Close()
    {
        IsOpen = false;
        panel.SetShown(false);
        if (Input.LastDevice == InputDevice.Keys && field.IsAlive()) field.Focus();
        field = null!;
    }
}
