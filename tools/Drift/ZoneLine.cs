using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>The line of a player who drives for the drift zones of a battle or of a race against the board.</summary>
public static class ZoneLine
{
    const float LeadMetres = 35f;

    /// <summary>Null where there are none.</summary>
    public static DriftBattleZones Zones => DriftBattlePrototypeController.Instance?.PlayerZones ?? DriftRecordZoneRun.Active?.Zones;

    /// <returns>The lane for a driver who cuts corners: it leads the car through the next zone, once that is near.</returns>
    public static float At(SimpleDriver driver)
    {
        if (Zones is not { } zones || zones.Completed >= zones.Layout.Count) return 0f;
        zones.Layout.FillBotTargets(zones.RearOffset, zones.FrontOffset);
        float ahead = zones.Layout.BotStart[zones.Completed] - GameManager.Instance.PlayerCar.RoadDistance;
        return ahead < LeadMetres ? zones.Layout.BotLateral[zones.Completed] - driver.Cut : 0f;
    }
}
