using Vantor.UI.Popups;

namespace Vantor.UI.Stores;

/// <summary>The messages that more than one place shows.</summary>
static class StoreNotices
{
    const string Gold = "UI/Prizes/gold_heap";

    public static void ListingGone() =>
        PopupService.Instance.ShowMessage("LISTING GONE", "This car is no longer for sale. The marketplace has been refreshed.");

    public static void HowToEarnGold(string title) =>
        Show(title, PurchaseOffer.GoldShortNote, [ClubRewardVisual.ForItem(Assets.Load<Sprite>(Gold), "", WheelSpinPrizeKind.Gold)]);

    /// <summary>A message about something that can be seen.</summary>
    public static void Show(string title, string message, IReadOnlyList<ClubRewardVisual> items) =>
        PopupService.Instance.Show(new PopupRequest(title, message, [new("Close")]) { Items = items });
}
