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
    public static float At(SimpleDriver driver) => Ahead(GameManager.Instance.PlayerCar) is { } place ? place - driver.Cut : 0f;

    /// <summary>Where the next zone is, for a person who sees it before him; 0 if there is none.</summary>
    public static float Mark(CarController_V2 car) => Ahead(car) ?? 0f;

    static float? Ahead(CarController_V2 car)
    {
        if (Zones is not { } zones || zones.Completed >= zones.Layout.Count) return null;
        zones.Layout.FillBotTargets(zones.RearOffset, zones.FrontOffset);
        return zones.Layout.BotStart[zones.Completed] - car.RoadDistance < LeadMetres ? zones.Layout.BotLateral[zones.Completed] : null;
    }
}
