/*
 * Holds a gain back from the wallet display while a reward popup and then a flyout present it.
 * Present takes the hold and opens the popup, Bank starts the flight when that closes, and Release
 * ends the hold. The held fields describe one gain at a time, and sequence marks which one a late
 * callback belongs to.
 */
using Vantor.UI.Animation;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>Shows money that was just gained as a reward, and flies it to the wallet, which only then counts it.</summary>
public sealed class StorePurchaseCelebration : Component
{
    [Authored(Optional = true)] CurrencyFlyout flyout;
    [Authored(Optional = true)] UiRect source;

    WheelSpinPrizeKind heldKind;
    int heldAmount, sequence;
    UiRect heldSource;

    public bool PresentSilver(int amount, UiRect from) => Present(WheelSpinPrizeKind.Silver, amount, PrizeRarity.Rare, "SILVER", from ?? source);

    public bool Present(WheelSpinPrizeKind kind, int amount, PrizeRarity rarity, string label, UiRect from)
    {
        if (amount < 1 || flyout == null || from == null) return false;
        // Releases an earlier hold before its fields are overwritten; otherwise that amount would
        // stay held.
        Cancel();
        (heldSource, heldKind, heldAmount) = (from, kind, amount);
        if (kind == WheelSpinPrizeKind.Gold) CurrencyWallet.HoldGold(amount);
        else CurrencyWallet.HoldSilver(amount);

        int started = sequence;
        var prize = new WheelSpinPrize(kind, rarity, "", amount, label, label, weight: 0f);
        // When no popup can be shown, the flight starts at once, so the hold still ends.
        if (!RewardPopup.Show(prize, () => Bank(started))) Bank(started);
        return true;
    }

    public void Cancel()
    {
        sequence++;
        flyout.OrNull()?.Cancel();
        Release();
    }

    protected override void OnDisable() => Cancel();

    void Bank(int started)
    {
        // Cancel raises sequence, so a popup that closes after it, or after a newer gain, changes
        // nothing.
        if (started != sequence) return;
        if (!IsRunning || !heldSource.IsAlive() || !flyout.Play(heldKind, heldSource, Release, Release)) Release();
    }

    void Release()
    {
        // Can be reached more than once for a gain; the zeroed amount makes a repeat do nothing.
        if (heldAmount < 1) return;
        if (heldKind == WheelSpinPrizeKind.Gold) CurrencyWallet.ReleaseGold(heldAmount);
        else CurrencyWallet.ReleaseSilver(heldAmount);
        heldAmount = 0;
    }
}
