using Vantor.UI.Popups;

namespace Vantor.App;

/// <summary>Greets a player once, and again whenever they ask.</summary>
public static class EarlyAccessWelcome
{
    public const string SeenKey = "early_access_welcome_seen_v1";
    public const string Title = "Welcome to Vantor\nEarly Access";
    public const string Message =
        "Vantor is in active development. Bug fixes, new features and more content are arriving over the next few weeks.";

    static bool CanPresent => PopupService.Instance.OrNull() is { IsOpen: false };

    /// <summary>While another popup is open the welcome waits for the next time.</summary>
    public static void ShowOnceThen(Action continueWith)
    {
        if (Preferences.GetInt(SeenKey) == 1 || !CanPresent)
        {
            continueWith?.Invoke();
            return;
        }
        Present(_ =>
        {
            Preferences.SetInt(SeenKey, 1);
            Preferences.Save();
            continueWith?.Invoke();
        });
    }

    public static void Show()
    {
        if (CanPresent) Present(null);
    }

    /// <summary>Under the cover of the start, so that the first popup does not halt the title.</summary>
    public static void Rehearse()
    {
        if (Preferences.GetInt(SeenKey) != 1) PopupService.Instance.OrNull()?.Rehearse(Request(null));
    }

    static void Present(Action<PopupCloseReason>? closed) => PopupService.Instance.Show(Request(closed));

    static PopupRequest Request(Action<PopupCloseReason>? closed) =>
        new(Title, Message, [new("OK", style: PopupButtonStyle.Pay)], dismissal: PopupDismissal.BackdropOrBackButton, closed: closed);
}
