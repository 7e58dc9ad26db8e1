using Vantor.UI.Popups;

namespace Vantor.UI.Rewards;

/// <summary>Tells the player that a free bonus could not be had. No advert is ever shown on the desktop, so none is named.</summary>
public static class AdNotice
{
    public const string Title = "UNAVAILABLE", Text = "This bonus can't be had right now. Please try again.";

    public static void ShowUnavailable() => PopupService.Instance.ShowMessage(Title, Text);
}
