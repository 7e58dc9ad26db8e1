using Vantor.UI.Widgets;

namespace Vantor.UI.Online;

public enum NoticeKind { Loading, Empty, Offline, Failed, Account, Choice }

/// <summary>What a list says while it has nothing to show: that it loads, is empty, cannot be reached or needs something first.</summary>
public sealed class StateNotice : Component
{
    [Authored] Image icon;
    [Authored] Text label;
    [Authored(Optional = true)] Text detail;
    [Authored(Optional = true)] Button chooseButton;
    [Authored] Sprite loading, empty, offline, failed, account, choice;
    [Authored] Color calm = new(0.75f, 0.9f, 0.96f), offlineColor = new(1f, 0.54f, 0.5f), failedColor = new(1f, 0.84f, 0.3f);

    Action? onChoice, onRetry, onTap;

    /// <summary>What a tap does on a notice that asks for a choice, and on one that asks for another try.</summary>
    public void BindTaps(Action? choose, Action retry)
    {
        (onChoice, onRetry) = (choose, retry);
        chooseButton.BindWithSound(() => onTap?.Invoke());
    }

    public void Show(NoticeKind kind, string text)
    {
        Node.Active = true;
        onTap = kind == NoticeKind.Choice ? onChoice : kind == NoticeKind.Failed ? onRetry : null;
        chooseButton?.Node.Active = onTap != null;
        // What is the case stands large; what to do about it, if it says so, is a sentence below.
        int end = detail == null ? -1 : text.IndexOf(". ", StringComparison.Ordinal);
        label.Value = end < 0 ? text : text[..end];
        detail?.Value = end < 0 ? "" : text[(end + 2)..];
        (icon.Sprite, icon.Color) = kind switch
        {
            NoticeKind.Loading => (loading, calm),
            NoticeKind.Offline => (offline, offlineColor),
            NoticeKind.Failed => (failed, failedColor),
            NoticeKind.Account => (account, calm),
            NoticeKind.Choice => (choice, calm),
            _ => (empty, calm),
        };
        icon.Node.Get<Spinner>()?.Enabled = kind == NoticeKind.Loading;
        if (kind != NoticeKind.Loading) icon.Node.LocalRotation = Quaternion.Identity;
    }

    public void Hide() => Node.Active = false;
}
