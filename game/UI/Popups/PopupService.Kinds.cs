namespace Vantor.UI.Popups;

public sealed partial class PopupService
{
    /// <summary>One button. Dismissing the popup does not acknowledge it.</summary>
    public PopupHandle ShowMessage(
        string title, string? message, string buttonLabel = "OK", Action? acknowledged = null, string? sign = null) =>
        Show(new PopupRequest(title, message, [new(buttonLabel, _ => acknowledged?.Invoke())]) { Sign = sign });

    /// <summary>Dismissing the popup neither confirms nor cancels.</summary>
    public PopupHandle ShowConfirmation(
        string title, string message, string confirmLabel, Action confirmed, string cancelLabel = "CANCEL", Action? cancelled = null,
        PopupDismissal dismissal = PopupDismissal.BackdropOrBackButton)
    {
        PopupButtonDefinition[] buttons =
        [
            new(cancelLabel, _ => cancelled?.Invoke(), style: PopupButtonStyle.Cancel),
            new(confirmLabel, _ => confirmed?.Invoke(), style: PopupButtonStyle.Act),
        ];
        return Show(new PopupRequest(title, message, buttons, dismissal: dismissal, defaultButtonIndex: 1));
    }

    /// <summary>No buttons.</summary>
    public PopupHandle ShowNotice(
        string title, string message, PopupDismissal dismissal = PopupDismissal.BackdropOrBackButton,
        Action<PopupCloseReason>? closed = null) =>
        Show(new PopupRequest(title, message, dismissal: dismissal, closed: closed));

    /// <summary>A small menu beside a control. The tap that closed this control's menu does not open it again.</summary>
    public PopupHandle ShowContextMenu(UiRect anchor, params IReadOnlyList<PopupButtonDefinition> actions)
    {
        if (contextContentPrefab == null) throw new InvalidOperationException("No context menu content template is assigned.");
        NoticePresses();
        if (anchor != null && anchor == dismissedAnchor)
        {
            dismissedAnchor = null;
            return new PopupHandle(this, 0);
        }
        // The rest of a double click would close it again.
        Pointers.EndDoubleClick();
        return Show(new PopupRequest("", "", actions, contentPrefab: contextContentPrefab, anchor: anchor));
    }

    void ShowSaveNotice(SaveNotice notice) => Show(new PopupRequest(
        notice.Title,
        notice.Message,
        [.. notice.Buttons.Select(choice => new PopupButtonDefinition(choice.Label, _ => choice.Choose()))],
        dismissal: PopupDismissal.None));
}
