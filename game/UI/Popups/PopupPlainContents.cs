namespace Vantor.UI.Popups;

/// <summary>A message and a text field.</summary>
public sealed class PopupInputFieldContent : PopupContentView
{
    public override bool SupportsInput => true;
}

/// <summary>A message alone.</summary>
public sealed class PopupNoticeContent : PopupContentView
{
    public override bool SupportsInput => false;
}

/// <summary>A column of actions, as high as they need.</summary>
public sealed class PopupContextContent : PopupContentView
{
    [Authored] float rowHeight = 116f, margin = 32f;

    public override Vector2 PreferredPanelSize => base.PreferredPanelSize.WithY(margin + rowHeight * (Request?.Buttons.Count ?? 1));
}
