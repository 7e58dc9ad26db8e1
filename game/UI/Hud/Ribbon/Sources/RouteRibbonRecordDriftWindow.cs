/*
 * Shows the whole raced stretch as one window, with zones and grades from the active record run.
 * Without such a run there are no zones, and progress still comes from the finish line trigger.
 */
using Vantor.Race;
using Vantor.Track;

namespace Vantor.UI.Hud;

/// <summary>The course of a drift race against the board, with its zones.</summary>
public sealed class RouteRibbonRecordDriftWindow(RaceTrack? road) : RouteRibbonWindow(road)
{
    public override float PlayerLapProgress01
    {
        get
        {
            if (FinishLineTrigger.Instance is not { } run || TotalLength <= 0f) return 0f;
            // A finished run that reached the line reads exactly 1; one that ended short of it
            // keeps its true share.
            bool there = RaceFinished && FinishLineTrigger.HasReachedFinish(run.RaceProgress, TotalLength);
            return there ? 1f : Maths.Clamp01(run.RaceProgress / TotalLength);
        }
    }

    public override int ZoneCount => DriftRecordZoneRun.Active?.Layout.Count ?? 0;
    public override int ZoneStamp => RouteRibbonDriftBattleWindow.StampOf(DriftRecordZoneRun.Active?.Zones);

    /// <summary>
    /// The key tells the driving directions apart, so reversing makes the window stale even where
    /// start and length agree.
    /// </summary>
    public override void Read(out float start, out float length, out int windowKey) => (start, length, windowKey) =
        (Road?.RaceStartDistance ?? 0f, Road?.RaceLength ?? 0f, Road is { DriveReversed: true } ? 1 : 0);

    public override void GetZone(int index, out float start, out float end) =>
        (start, end) = (DriftRecordZoneRun.Active!.Layout[index].Start, DriftRecordZoneRun.Active.Layout[index].End);

    public override int ZoneGrade(int index) => DriftRecordZoneRun.Active?.Zones.GradeOf(index) ?? Ungraded;
}
