/*
 * Follows the drift battle's current section, from its approach to the end of its judged part.
 * Everything is read from the battle controller's instance on each call, so without a battle the
 * window has no length and no zones. CopyRacers adds the rival after the player, found by his car
 * or else by his ghost.
 */
using Vantor.Race;
using Vantor.Replay;
using Vantor.Track;

namespace Vantor.UI.Hud;

/// <summary>The present stretch of a drift battle, with its zones, and the rival or his ghost on it.</summary>
public sealed class RouteRibbonDriftBattleWindow(RaceTrack? road) : RouteRibbonWindow(road)
{
    public const int RivalId = -3;

    /// <summary>
    /// The station where the ghost was last located, handed back to the next search as its starting
    /// hint.
    /// </summary>
    float ghostHint;

    public override float PlayerLapProgress01 => Battle is { WatchingRival: false } && GameManager.Instance?.PlayerCar is { } car
        ? Maths.Clamp01(Fraction(car.RoadDistance))
        : 0f;

    public override bool RaceFinished => false;
    public override bool ShowPlayer => Battle is not { WatchingRival: true };
    public override int ZoneCount => Battle?.CurrentZoneLayout?.Count ?? 0;
    public override int ZoneStamp => StampOf(Battle?.WatchedZones);

    static DriftBattlePrototypeController? Battle => DriftBattlePrototypeController.Instance;

    public override void Read(out float start, out float length, out int windowKey)
    {
        (start, float end) = Battle?.CurrentSection is { } section ? (section.approachStart, section.judgedEnd) : (0f, 0f);
        // A section may cross the seam of a loop: from 4800 to 200 on a 5000 m road, the length is
        // 400, not -4600.
        length = Road is { ClosedLoop: true } loop ? Maths.Repeat(end - start, loop.SplineLength) : end - start;
        windowKey = Battle?.StretchIndex ?? 0;
    }

    public override int CopyRacers(Span<RacerRibbonProgress> destination)
    {
        int count = base.CopyRacers(destination);
        // The range is tested here because RacerRibbonProgress clamps, which would pin a rival
        // outside the stretch to its edge.
        if (count < destination.Length && FindRival() is { } station && Fraction(station) is >= 0f and <= 1f and var fraction)
            destination[count++] = new(RivalId, 0, fraction, IsPlayer: false, IsPrimaryRival: true);
        return count;
    }

    /// <summary>
    /// Needs a battle with a zone layout, and an index below ZoneCount.
    /// </summary>
    public override void GetZone(int index, out float start, out float end) =>
        (start, end) = (Battle!.CurrentZoneLayout![index].Start, Battle.CurrentZoneLayout[index].End);

    public override int ZoneGrade(int index) => Battle?.WatchedZones?.GradeOf(index) ?? Ungraded;

    /// <summary>Changes with every zone left, and between the runs.</summary>
    internal static int StampOf(DriftBattleZones? zones) => zones == null ? 0 : HashCode.Combine(zones, zones.LeaveSerial, zones.Completed);

    float? FindRival()
    {
        if (Battle is not { } battle || Road == null) return null;
        if (battle.WatchedRivalCar is { } car) return car.RoadDistance;
        if (!battle.TryGetRivalGhostPosition(out Vector3 ghost)) return null;
        return GhostTracker.Locate(Road, ghost, ghostHint, out ghostHint, out _) ? ghostHint : null;
    }
}
