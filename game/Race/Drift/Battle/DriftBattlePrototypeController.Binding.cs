/*
 * Ties the drift battle to a newly spawned race and undoes the tie when the race is left. Bind
 * lets go of the previous race, resets the match, prepares every stretch and only then alters the
 * player's car. A race that is no drift battle makes it destroy its own node. Once the run starts,
 * the player is frozen and the current run begins, and wall hits are passed on only in the phase
 * they belong to.
 */
using Vantor.AI;
using Vantor.Replay;
using Vantor.Story;

namespace Vantor.Race;

// Taking hold of the spawned race, and letting go of it.
public sealed partial class DriftBattlePrototypeController
{
    const float MovedCornerMetres = 60f;

    void Bind()
    {
        // Must come before player is replaced, since it takes the handler and overrides off the
        // old car.
        LeaveRace();
        if (StoryRaceContext.Active is not { IsDriftBattle: true } config)
        {
            Node.Destroy();
            return;
        }
        careerConfig = config;
        player = game.PlayerCar;
        road = game.Track;
        // Stays null unless Prepare succeeds, so data of an earlier road cannot linger.
        trackData = null;
        demonstrationPlayed = attemptSettled = HasQuit = false;
        ClearMatch();
        foreach (Stretch stretch in stretches)
        {
            stretch.HasRival = false;
            stretch.Trace.Clear();
        }
        Phase = BattlePhase.Waiting;
        rivalTries = attempt = 0;
        AttemptInvalid = false;
        InvalidReason = "";
        ghostStart = null;
        // Leaving here keeps the car as it was: no wall handler, nitro untouched and no drift
        // ceiling set.
        if (player == null || road == null || !Prepare()) return;

        playerScorer.Configure(player, externalTick: true);
        player.WallHit += OnPlayerWall;
        player.SetNitroEnabled(false);
        // A lesson gets 0, the value with which LeaveRace also lifts the override.
        player.DriftAngleCeilingOverride = CareerLesson ? 0f : CeilingOf(PlayerStage);
        StandGates();
        if (RivalDriver != null && EnsureBot()) ParkBot();
    }

    /// <returns>False when the road has changed since a section was authored.</returns>
    bool Prepare()
    {
        RaceTrackData data = RaceTrackData.Build(road, GhostRecorder.CurrentTrackKey());
        float halfWidth = road.RoadWidth / 2f;
        foreach (Stretch stretch in stretches)
        {
            DriftBattleSectionDefinition section = stretch.Section;
            // One past the last corner used: a section from corner 4 with 3 corners uses 4, 5 and
            // 6, and needs 7.
            int needed = section.firstCornerIndex + section.cornerCount;
            if (data.Corners.Count < needed)
            {
                Warn($"Track has {data.Corners.Count} corners; section {section.Name} needs {needed}.");
                return false;
            }
            float entry = data.Corners[section.firstCornerIndex].entryDistance;
            // Only a lack of corners refuses the race. A moved corner is reported and the section
            // still used: entering at 500 m against a start of 430 m is 70 m off and warns.
            if (MathF.Abs(entry - section.judgedStart) > MovedCornerMetres)
                Warn($"{section.Name}: corner {section.firstCornerIndex} now enters at {entry:F0} m, the section starts at "
                    + $"{section.judgedStart:F0} m. Re-author the section.");
            stretch.Layout.Configure(halfWidth);
            foreach (DriftBattleRun run in stretch.Runs)
            {
                run.Judge.Configure(section, data.Corners, data, halfWidth);
                run.Points.Configure(stretch.JudgedLength);
                // Each run is reset only after its judge and points know the section and its
                // length.
                run.Reset(player);
            }
        }
        trackData = data;
        return true;
    }

    void ClearMatch() => match = new DriftMatch(stretches.Length, WinsNeeded);

    void OnRunStarted()
    {
        if (!IsReady) return;
        player.SetFrozen(true);
        BeginCurrentRun();
    }

    /// <summary>The road is abandoned, or a new race is being made on it.</summary>
    void OnStateChanged(GameState state)
    {
        if (state == GameState.Loading) LeaveRace();
    }

    /// <summary>
    /// May run twice in a row, on loading and again from Bind: player is null by then, so the car's
    /// settings are not undone again. A car already destroyed is skipped as well.
    /// </summary>
    void LeaveRace()
    {
        Phase = BattlePhase.Waiting;
        StopStaging();
        EndSpectating();
        DestroyBot();
        HideGates();
        zoneMesh?.SetVisible(false);
        if (!player.IsAlive()) return;
        player.WallHit -= OnPlayerWall;
        player.DriftAngleCeilingOverride = 0f;
        player.SetNitroEnabled(true);
        player = null!;
    }

    void OnPlayerWall(float side, float severity)
    {
        // Hits while staging or landing cost nothing, as the attempt is judged only in this phase.
        if (Phase == BattlePhase.Attempt) Current.Player.OnWall(severity);
    }

    void OnRivalWall(float side, float severity)
    {
        if (Phase == BattlePhase.RivalRun) rivalLive.OnWall(severity);
    }
}
