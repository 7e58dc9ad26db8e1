using Vantor.UI.Widgets;

namespace Vantor.UI.Storage;

/// <summary>One group of parts. Its picture is only asked for once the card has scrolled into sight.</summary>
public sealed class StoragePartCard : Component
{
    [Authored] Button button;
    [Authored] Image artwork;
    [Authored] Text titleLabel, stateLabel;

    StoragePartGroup model;
    Action<StoragePartGroup> selected;

    public void Bind(StoragePartGroup group, string state, Action<StoragePartGroup> action)
    {
        if (model == null) button.BindWithSound(Select);
        (model, selected) = (group, action);
        titleLabel.Value = group.Title;
        state = state.Replace(" · ", "\n");   // too wide for one line, and a wrapped one ends or begins with its dot
        stateLabel.Value = group.Unseen ? $"{LocalizationService.Get(LocKey.UiStorageNew, "NEW")} · {state}" : state;
        (artwork.Sprite, artwork.Enabled) = (group.Icon, group.Icon != null);
    }

    public void LoadArtworkIfVisible(UiRect viewport)
    {
        if (model == null || !Node.IsActiveInTree || artwork.Enabled) return;
        Rect card = Node.Rect().ScreenRect, window = viewport.ScreenRect;
        if (card.YMax < window.YMin || card.YMin > window.YMax) return;
        model.Icon ??= StoragePartProvider.IconOf(model);
        (artwork.Sprite, artwork.Enabled) = (model.Icon, model.Icon != null);
    }

    void Select() => selected?.Invoke(model);
}
