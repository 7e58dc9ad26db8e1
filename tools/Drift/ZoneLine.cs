using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>The line of a player who drives a drift battle for its zones.</summary>
public static class ZoneLine
{
    const float LeadMetres = 35f;

    /// <returns>The lane for a driver who cuts corners: it leads the car through the next zone, once that is near.</returns>
    public static float At(DriftBattlePrototypeController battle, SimpleDriver driver)
    {
        DriftBattleZones zones = battle.PlayerZones;
        if (zones == null || zones.Completed >= zones.Layout.Count) return 0f;
        zones.Layout.FillBotTargets(zones.RearOffset, zones.FrontOffset);
        float ahead = zones.Layout.BotStart[zones.Completed] - GameManager.Instance.PlayerCar.RoadDistance;
        return ahead < LeadMetres ? zones.Layout.BotLateral[zones.Completed] - driver.Cut : 0f;
    }
}
