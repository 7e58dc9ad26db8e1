using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

/// <summary>Has the HUD show each zone, wall and call of a run once.</summary>
sealed class BattleFeed(DriftBattleHud hud)
{
    DriftBattleRun heard;
    int zone, wall, call;

    /// <param name="isPlayers">The run is the player's own.</param>
    public void Follow(DriftBattleRun run, CarController_V2? car, bool isPlayers)
    {
        // What happened before a run is shown is no news.
        if (run == heard)
        {
            if (run.Zones.LeaveSerial != zone) hud.ShowZoneGrade(run.Zones.LastGrade);
            if (run.Points.PenaltySerial != wall && car.IsAlive())
                hud.ShowWallPenalty(run.Points.LastPenalty, car.WallContactPoint, isPlayers);
            if (run.Judge.EventSerial > call) hud.Flash(run.Judge.LastEvent.Text);
        }
        heard = run;
        zone = run.Zones.LeaveSerial;
        wall = run.Points.PenaltySerial;
        call = run.Judge.EventSerial;
        hud.SetZoneCount(run.Zones.Hits, run.Zones.Layout.Count);
    }
}
