using Vantor.UI.Framework;

namespace Vantor.Story;

// Starting an offer from the map.
public static partial class SideWork
{
    public static bool Launch(MapEventDefinition pin)
    {
        if (pin == null || !string.IsNullOrEmpty(MapCareerEvents.BlockReason(pin))) return false;
        if (MenuNavigator.Instance is not { IsBusy: false } navigator || BuildConfig(pin) is not { } config) return false;
        if (config.IsDriftBattle) return false;    // Awaits DriftBattlePrototypeController: only when PrepareDriftBattle(config) fails
        if (Offer(pin.Id) is { accepted: false } offer)
        {
            offer.accepted = true;
            Commit();
        }
        return MapCareerEvents.Begin(config, navigator);
    }
}
