using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Online;

public enum NoticeKind { Loading, Empty, Offline, Failed, Account, Choice }

/// <summary>What a list says while it has nothing to show: that it loads, is empty, cannot be reached or needs something first.</summary>
public sealed class StateNotice : Component
{
    /// <summary>For which it is not said that something loads. A server on this computer answers sooner, and the words would only flash.</summary>
    const float UnsaidSeconds = 0.2f;

    [Authored] Image icon;
    [Authored] Text label;
    [Authored(Optional = true)] Text detail;
    [Authored(Optional = true)] Button chooseButton;
    [Authored] Sprite loading, empty, offline, failed, account, choice;
    [Authored] Color calm = new(0.75f, 0.9f, 0.96f), offlineColor = new(1f, 0.54f, 0.5f), failedColor = new(1f, 0.84f, 0.3f);

    Action? onChoice, onRetry, onTap;
    Routine? coming;

    /// <summary>What a tap does on a notice that asks for a choice, and on one that asks for another try.</summary>
    public void BindTaps(Action? choose, Action retry)
    {
        (onChoice, onRetry) = (choose, retry);
        chooseButton.BindWithSound(() => onTap?.Invoke());
    }

    /// <param name="makeRoom">Takes away what stood in its place, which stays until the notice comes.</param>
    public void Show(NoticeKind kind, string text, Action? makeRoom = null)
    {
        coming?.Stop();
        // Its own node may be off until then.
        if (kind == NoticeKind.Loading) coming = MenuNavigator.Instance.StartRoutine(ShowLater(kind, text, makeRoom));
        else ShowNow(kind, text, makeRoom);
    }

    public void Hide()
    {
        coming?.Stop();
        Node.Active = false;
    }

    IEnumerator ShowLater(NoticeKind kind, string text, Action? makeRoom)
    {
        yield return Wait.RealSeconds(UnsaidSeconds);
        if (this.IsAlive()) ShowNow(kind, text, makeRoom);
    }

    void ShowNow(NoticeKind kind, string text, Action? makeRoom)
    {
        makeRoom?.Invoke();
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
}
