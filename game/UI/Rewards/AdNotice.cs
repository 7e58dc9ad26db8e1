using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>Tells the player that an advert that was asked for did not play.</summary>
public static class AdNotice
{
    public static void ShowUnavailable() =>
        PopupService.Instance?.ShowMessage($"{CurrencyIcons.Tag("watch_ad")} UNAVAILABLE", "The ad couldn't play. Please try again.");
}
