/*
 * Opens the Silver booster popup, its body loaded from a template and its buttons picked by what
 * the wallet holds and whether a booster runs. The buttons are chosen once, as the popup opens. A
 * press on the second one leads to Activate, which leaves the decision to BoosterService and
 * reports a refusal in a message.
 */
using Vantor.UI.Popups;

namespace Vantor.UI.Rewards;

/// <summary>Offers to start a Silver booster, or to add one's time to the one that runs.</summary>
public static class BoosterPopup
{
    public const string ContentPath = "UI/Menu/Popups/BoosterPopupContent";

    static string Title => LocalizationService.Get(LocKey.UiBoosterTitle, "SILVER BOOSTER");

    public static void Show()
    {
        // Without a popup service nothing happens; a missing template is logged, and no popup
        // opens.
        if (PopupService.Instance is not { } popups) return;
        if (Assets.Load<Template>(ContentPath) is { } content) popups.Show(new PopupRequest(Title, "", Buttons(), contentPrefab: content));
        else Log.Error($"Booster popup content is missing at {ContentPath}.");
    }

    static PopupButtonDefinition[] Buttons()
    {
        // This comes first, so with an empty wallet a running booster can't be extended either.
        if (BoosterWallet.Count(BoosterType.Silver) < 1) return [Act(LocKey.UiBoosterOk, "OK", null)];
        return BoosterService.IsSilverActive
            ? [Cancel(LocKey.UiBoosterClose, "CLOSE"), Act(LocKey.UiBoosterExtend, "ADD 30 MIN", Activate)]
            : [Cancel(LocKey.UiBoosterCancel, "CANCEL"), Act(LocKey.UiBoosterActivate, "ACTIVATE", Activate)];
    }

    static PopupButtonDefinition Cancel(string key, string english) => new(LocalizationService.Get(key, english), style: PopupButtonStyle.Cancel);

    static PopupButtonDefinition Act(string key, string english, Action<PopupActionContext>? action) =>
        new(LocalizationService.Get(key, english), action, style: PopupButtonStyle.Act);

    /// <summary>
    /// Serves both starting and extending. The wallet was read when the popup opened, so the answer
    /// at the press is what counts.
    /// </summary>
    static void Activate(PopupActionContext context)
    {
        if (!BoosterService.TryActivateSilver())
            PopupService.Instance.ShowMessage(Title, LocalizationService.Get(LocKey.UiBoosterUnavailable, "Booster unavailable."));
    }
}
