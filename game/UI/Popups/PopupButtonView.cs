using Vantor.Audio;
using Vantor.Rendering;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Popups;

/// <summary>One button of a popup: a slab in the row, or a line of a context menu.</summary>
public sealed class PopupButtonView : Component
{
    // A caption that would have to shrink below this takes two lines.
    const float SmallestOneLineSize = 34f;
    const float TwoLineLabelShare = 0.21f, SideRoom = 120f;

    [Authored] Button button;
    [Authored] Graphic background;
    [Authored(Optional = true)] Text label;
    [Authored(Optional = true)] Image icon;

    float? wrappedWidth;

    public Button Button => button;
    public float WantedWidth => SideRoom + (wrappedWidth ?? label?.PreferredWidth ?? 0f);
    public int LabelLineCount => label is { IsRunning: true } ? label.LineCount : 0;
    public bool IsCrowded => label?.Layout.FontSize < SmallestOneLineSize;

    public void Bind(PopupButtonDefinition definition, Action clicked)
    {
        Node.Active = true;
        BindIcon(definition);
        SetLabel(definition.Label);
        if (definition.TextColor is { } ink) label?.Color = ink;
        if (definition.BackgroundColor is { } color) background.Color = color;
        button.RemoveAllListeners();
        ScreenBehaviour.BindButton(button, clicked);
        if (definition.Style == PopupButtonStyle.Pay) UIAudio.AddRefusalSound(button);
        SetInteractable(true);
    }

    public void BindIcon(PopupButtonDefinition definition)
    {
        if (icon == null) return;
        (icon.Sprite, icon.Node.Active) = (definition.Icon, definition.Icon != null);
        var hologram = definition.IconHologram != null ? icon.Node.GetOrAdd<Y2KHologramGraphic>() : icon.Node.Get<Y2KHologramGraphic>();
        hologram?.SetPreparedSource(definition.IconHologram);
        hologram?.Enabled = definition.IconHologram != null;
    }

    public void SetLabel(string text)
    {
        text = PopupText.Upper(text);
        label?.Value = wrappedWidth == null ? text : PopupText.InTwoLines(text);
    }

    public void SetInteractable(bool interactable) => button.Interactable = interactable;

    /// <summary>The plate takes the place of the definition's colours.</summary>
    public void SetPlate(SlabKind plate)
    {
        if (background is not Slab slab) return;
        (slab.Kind, slab.Color) = (plate, Color.White);
        label?.Color = (button.Interactable ? SlabColors.Of(plate) : SlabColors.Disabled).Ink;
    }

    public void Wrap()
    {
        // One that brings its own second line has it in small letters already.
        if (label.Value.Contains('\n')) return;
        label.Value = PopupText.InTwoLines(label.Value);
        if (!label.Value.Contains('\n')) return;
        // In letters of the usual size, so that it keeps its weight beside the others.
        wrappedWidth = label.PreferredWidth;
        (background as Slab)?.LabelShare = TwoLineLabelShare;
    }

    /// <summary>Keeps a caption of one line as it is in a row that has grown for another's second line.</summary>
    public void KeepLabelSize(float growth)
    {
        if (wrappedWidth == null && background is Slab slab) slab.LabelShare /= growth;
    }

    public void Select() => Pointers.Selected = Node;
}
