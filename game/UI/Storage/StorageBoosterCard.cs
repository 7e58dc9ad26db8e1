/*
 * Bind sets up the title and picture and then passes on to RefreshStatus, which can also be called
 * alone as the time runs down. The last state shown is remembered, so an unchanged one costs no
 * new text.
 */
namespace Vantor.UI.Storage;

/// <summary>The Silver booster: what it does, how long the running one lasts, and how many are stored.</summary>
public sealed class StorageBoosterCard : Component
{
    const float IdleAlpha = 0.4f;

    [Authored] Button button;
    [Authored] Image artwork;
    [Authored] Text titleLabel, stateLabel;

    StorageBoosterState? shown;

    public Button Button => button;

    public static string StatusOf(StorageBoosterState state)
    {
        string stored = LocalizationService.Format(
            LocKey.UiStorageBoosterStored, "{count} STORED", new { count = LocaleFormatting.Integer(state.Owned) });
        if (state.Active)
        {
            // Minutes are not wrapped into hours: 125 seconds reads 2:05 and 5400 reads 90:00.
            string time = $"{state.RemainingSeconds / 60}:{state.RemainingSeconds % 60:00}";
            stored = LocalizationService.Format(LocKey.UiStorageBoosterActive, "ACTIVE · {time}", new { time }) + " · " + stored;
        }
        // An empty store is tested first, so a booster that is running with none left shows how to
        // earn more and not how to extend it.
        string action = state.Owned < 1 ? LocalizationService.Get(LocKey.UiBoosterEarn, "Earn Silver Boosters from Wheel Spins.")
            : state.Active ? LocalizationService.Get(LocKey.UiBoosterExtend, "ADD 30 MIN")
            : LocalizationService.Get(LocKey.UiBoosterActivate, "ACTIVATE");
        string effect = LocalizationService.Get(LocKey.UiStorageBoosterEffect, "+50% SILVER · 30 MIN REAL TIME");
        return $"{effect}\n{stored}\n<color=#59D9FF>{action}</color>";
    }

    public void Bind(StorageBoosterState state)
    {
        // The remembered state is cleared below, so that RefreshStatus writes the label even when
        // the state is equal to the last one.
        titleLabel.Value = LocalizationService.Get(LocKey.UiBoosterTitle, "SILVER BOOSTER");
        (artwork.Sprite, artwork.Enabled, shown) = (state.Icon, state.Icon != null, null);
        RefreshStatus(state);
    }

    public void RefreshStatus(StorageBoosterState state)
    {
        if (state == shown) return;
        (shown, stateLabel.Value, artwork.Alpha) = (state, StatusOf(state), state.Actionable ? 1f : IdleAlpha);
    }
}
