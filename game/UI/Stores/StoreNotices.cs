using Vantor.UI.Popups;

namespace Vantor.UI.Stores;

/// <summary>The messages that more than one store shows.</summary>
static class StoreNotices
{
    public static void ListingGone() =>
        PopupService.Instance?.ShowMessage("LISTING GONE", "This car is no longer for sale. The marketplace has been refreshed.");
}
