using Vantor.Audio;

namespace Vantor.UI.Popups;

/// <summary>Answers a tap on what a higher level unlocks: by naming the level, or by offering to skip to it for Gold.</summary>
public static class LockedContentNotice
{
    const float RepeatWindowSeconds = 1.6f;

    static float lastShownRealtime = float.NegativeInfinity;

    static LockedContentNotice() => GameLoop.Resetting += () => lastShownRealtime = float.NegativeInfinity;

    public static string Subject(string? what) =>
        string.IsNullOrWhiteSpace(what) ? LocalizationService.Get(LocKey.UiPopupLockedSubject, "This") : what.Trim();

    /// <summary>Taps that follow each other quickly get the sound, but only the first gets the notice.</summary>
    public static void Show(int requiredLevel, string? what)
    {
        UIAudio.Play(UICue.Denied);
        bool repeated = Time.UnscaledNow - lastShownRealtime < RepeatWindowSeconds;
        lastShownRealtime = Time.UnscaledNow;
        if (repeated) return;
        PopupService.Instance.ShowNotice(ContentLocks.Label(requiredLevel), LocalizationService.Format(
            LocKey.UiPopupLockedNotice, "{subject} unlocks at level {level}. You are level {player}.", Values(requiredLevel, what)));
    }

    /// <param name="paid">Hands the item over, in the same transaction as the Gold; false takes both back.</param>
    public static void OfferSkip(
        int requiredLevel, string? what, string itemName, int silverPrice, Func<bool> paid, string? note = null, Sprite? icon = null)
    {
        UIAudio.Play(UICue.Denied);
        int gold = ContentLocks.SkipGold(silverPrice);
        object values = Values(requiredLevel, what);
        PurchasePopup.Show(new PurchaseOffer(
            LocalizationService.Format(LocKey.UiPopupLockedHeading, "Unlocks at Level {level}", values), itemName, gold, Skip,
            PurchaseCurrency.Gold,
            LocalizationService.Format(LocKey.UiPopupSkipCategory, "Skip to it now · you are level {player}", values),
            LocalizationService.Format(
                LocKey.UiPopupSkipDetail, "{subject} unlocks at level {level}. Pay Gold to get it now. It stays unlocked for good.",
                values),
            note: note, icon: icon, confirmLabel: LocalizationService.Get(LocKey.UiPopupGetItNow, "GET IT NOW")));

        void Skip() => SaveCoordinator.Transact(
            SaveReason.LevelSkip, () => ClubEconomy.TrySpendGold(gold, CurrencyFlow.LevelSkip, itemName) && paid?.Invoke() != false);
    }

    static object Values(int level, string? what) => new { subject = Subject(what), level, player = ContentLocks.PlayerLevel };
}
