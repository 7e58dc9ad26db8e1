/*
 * Takes an offer from its map pin to a started run, and gives up with false as soon as a check or
 * a preparation fails.
 */
using Vantor.Race;
using Vantor.UI.Framework;

namespace Vantor.Story;

// Starting an offer from the map.
public static partial class SideWork
{
    public static bool Launch(MapEventDefinition pin)
    {
        if (pin == null || !string.IsNullOrEmpty(MapCareerEvents.BlockReason(pin))) return false;
        if (MenuNavigator.Instance is not { IsBusy: false } navigator || BuildConfig(pin) is not { } config) return false;
        if (config.IsDriftBattle && !PrepareDriftBattle(config)) return false;
        // BeginAttempt reads this promise, so the try still counts as hot if the offer's time ends
        // before the run starts.
        config.HotPromised = IsHot(pin.Id);
        if (Offer(pin.Id) is { accepted: false } offer)
        {
            offer.accepted = true;
            Commit();
        }
        if (MapCareerEvents.Begin(config, navigator)) return true;
        // The match was made before Begin, so a refused start has to drop it.
        if (config.IsDriftBattle) DriftBattlePrototypeController.Discard();
        return false;
    }

    public static bool PrepareDriftBattle(RaceConfig config) => DriftStretch(config.DriftSections.FirstOrDefault()) is { } stretch
        && DriftBattlePrototypeController.CreateMatch([stretch], 1, config.DriftRival) != null;
}
