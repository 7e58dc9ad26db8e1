/*
 * Takes the player's scored attempt from the grid to the verdict. BeginAttempt clears the last try
 * and stages the car, ReleasePlayer sets it free, and StepAttempt judges and scores it until it
 * finishes or is voided. Both ends go through the landing, which leads to the verdict or, for a
 * voided match attempt, to a timed retry. PlayGhost shows the rival's trace alongside, on a clock
 * that starts when the judge stops waiting.
 */
using Vantor.Story;

namespace Vantor.Race;

// The player's answer, beside the rival's ghost.
public sealed partial class DriftBattlePrototypeController
{
    const float PlayerParkedSpeed = 4f, PlayerLandingMaxSeconds = 3.5f, LandingSkipGuardSeconds = 0.5f;
    const float OffRoadVoidSeconds = 3f, ResetJumpMetres = 8f, VoidRetrySeconds = 1.8f;

    DriftBattleRivalGhost ghost;
    Vector3? lastPlayerPos;

    /// <summary>When the ghost set off, in game time; null while it has not.</summary>
    double? ghostStart;
    float phaseTimer, offRoadSeconds;
    int attempt, ghostZoneCursor;

    /// <summary>The career has been told how this attempt or match went.</summary>
    bool attemptSettled;

    /// <summary>The attempt to come follows the rival's run directly.</summary>
    bool handBack;
    bool landingRetries;

    void BeginAttempt()
    {
        if (!IsReady) return;
        Stretch stretch = Current;
        // Read before handBack is cleared and attempt is raised below. Only the first attempt on
        // the first stretch, straight after the rival's run, is staged as the intro.
        bool isIntro = handBack && StretchIndex == 0 && attempt == 0;
        (turnCuePending, handBack) = (handBack, false);
        careerShow = stretchAnnounce = matchAnnounce = false;

        stretch.Trace.Stop();
        AttemptInvalid = false;
        InvalidReason = "";
        offRoadSeconds = 0f;
        // Forgotten so that moving the car to the grid is not taken for a reset jump.
        lastPlayerPos = null;
        HideGhost();
        stretch.Player.Reset(player);
        playerScorer.Configure(player, externalTick: true);
        // attempt still holds the number of earlier tries, so the career hears of a new attempt
        // here from the second one on.
        if (CareerLesson && !IsMatch && attempt > 0) MapCareerEvents.BeginAttempt(careerConfig, runId: null);
        GiveWay(stretch.Rival.Points);
        (attemptSettled, Phase) = (false, BattlePhase.AttemptGrid);
        attempt++;
        string stage = PlayerStage < 0 ? "authored drift ceiling" : $"stage {PlayerStage}, drift ceiling {CeilingOf(PlayerStage):0} deg";
        string against = stretch.HasRival ? $" against a rival target of {stretch.Rival.Points.Total} points" : "";
        Info($"Attempt {attempt} ({stage}){against}.");
        BeginStaging(StagePlayer, ReleasePlayer, isIntro, isIntro ? FirstTickSeconds : RetryTickSeconds);
    }

    void ReleasePlayer()
    {
        player.SetFrozen(false);
        Phase = BattlePhase.Attempt;
    }

    void StepAttempt()
    {
        Stretch stretch = Current;
        DriftBattleJudge judge = stretch.Player.Judge;
        // Kept from before the step so that PulseGates can compare the two states.
        DriftBattleRunState before = judge.State;
        stretch.Player.StepJudge(player);
        PulseGates(before, judge.State);
        // Set once, in the step where the judge leaves Waiting, so that the ghost's time runs from
        // the player's own start.
        if (judge.State != DriftBattleRunState.Waiting) ghostStart ??= Time.NowExact;

        string? reason = judge.State == DriftBattleRunState.Invalid ? judge.InvalidReason : FindVoid(judge);
        // A void returns before the scoring below, so the step that spoils the attempt adds no
        // points.
        if (reason != null)
        {
            VoidAttempt(reason);
            return;
        }
        // Scored before the check for the finish, so that the last step still counts.
        stretch.Player.StepScore(player, playerScorer, zoneMesh);
        if (judge.State != DriftBattleRunState.Finished) return;

        int you = PlayerTotal;
        // The player has to be strictly above PointsToBeat: 500 against 500 is reported as a loss.
        string rival = stretch.HasRival ? $" Rival {RivalTotal}: {(PointsToBeat < you ? "YOU WIN" : "YOU LOSE")}." : "";
        Info($"{you} points. {Summarise(judge)}{rival}");
        Hud?.CueScore(you);
        if (IsMatch) ResolveStretch();
        else if (CareerLesson) SettleLesson();
        LandPlayer(retries: false);
    }

    /// <returns>Why the attempt cannot count.</returns>
    string? FindVoid(DriftBattleJudge judge)
    {
        Vector3 position = player.Rigidbody?.Position ?? player.Node.Position;
        // Compares squares to spare a root: 9 m in one step gives 81, above 64, and counts as a
        // reset.
        bool jumped = lastPlayerPos is { } last && Vector3.DistanceSquared(position, last) > ResetJumpMetres * ResetJumpMetres;
        // Updated even while the judge is inactive, so that the next comparison spans a single
        // step.
        lastPlayerPos = position;
        // Only unbroken time counts. After 2.9 s off the road, one step back on it starts the
        // count again from 0.
        offRoadSeconds = judge is { Active: true, OffRoad: true } ? offRoadSeconds + Time.Step : 0f;
        if (!judge.Active) return null;
        return jumped ? "RESET" : offRoadSeconds > OffRoadVoidSeconds ? "OFF ROAD" : null;
    }

    void VoidAttempt(string reason)
    {
        Current.Player.Points.Freeze(playerScorer);
        (AttemptInvalid, InvalidReason) = (true, reason);
        Info($"Run not counted ({reason}). Stretch {StretchIndex + 1}, match {PlayerStretchWins}-{RivalStretchWins}.");
        AttemptVoided.Raise(reason);
        if (IsMatch) Hud?.Flash("NOT COUNTED · " + reason);
        else if (CareerLesson) SettleLesson();
        // Only a match repeats a voided attempt; otherwise the landing ends in the verdict.
        LandPlayer(retries: IsMatch);
    }

    void LandPlayer(bool retries)
    {
        Phase = BattlePhase.AttemptLanding;
        landingClock = 0f;
        landingRetries = retries;
        // A car slower than 1 is frozen without trying to coast, as is one for which Coast returns
        // null.
        if (player.ActualSpeed >= 1f && Coast(player) != null) GameManager.GameplayCamera?.BeginFinishEaseOut();
        else player.SetFrozen(true);
    }

    /// <summary>The player presses to go on. A press on the pause menu is not meant for the landing.</summary>
    bool LandingHurried =>
        Time.Frame > 0f && landingClock >= LandingSkipGuardSeconds && Input.WasTapped && Hud is not { PausePressed: true };

    void StepAttemptLanding()
    {
        // Paused frames neither advance the landing nor end it.
        if (Time.Frame <= 0f) return;
        landingClock += Time.Frame;
        // Lands until the first of three things: a tap after 0.5 s, 3.5 s gone by, or a speed of 4
        // or less.
        if (!LandingHurried && landingClock < PlayerLandingMaxSeconds && SpeedOf(player) > PlayerParkedSpeed) return;
        // The retry delay includes the landing: after 1.2 s of it 0.6 s remain, and after 1.8 s or
        // more none.
        if (landingRetries) (Phase, phaseTimer) = (BattlePhase.Retrying, MathF.Max(0f, VoidRetrySeconds - landingClock));
        else
        {
            Phase = BattlePhase.Verdict;
            verdictShown = false;
            verdictSeconds = 0f;
            Announce();
        }
    }

    void StepRetry()
    {
        phaseTimer -= Time.Step;
        if (phaseTimer <= 0f) BeginAttempt();
    }

    void PlayGhost()
    {
        bool shown = ghost != null && ghostStart != null && HasRivalTarget && game is { CurrentState: GameState.Racing }
            && !GameManager.IsCutscenePlaying
            && Phase is BattlePhase.Attempt or BattlePhase.AttemptLanding or BattlePhase.Verdict;
        // A trace recorded with a car other than the present bot car is not shown.
        if (!shown || !Current.Trace.Playable || Current.Trace.Car != botCar)
        {
            ghost?.Hide();
            return;
        }
        float elapsed = MathF.Max(0f, (float)(Time.NowExact - ghostStart!.Value));
        ghost!.Play(Current.Trace, elapsed, live: Phase == BattlePhase.Attempt, Time.Frame);
        if (Phase != BattlePhase.Attempt) return;
        // Flashes each zone once as the ghost leaves it, and catches up if several were passed in
        // one frame. The loop stops only when LeaveTimeOf gives a time later than the elapsed one.
        for (DriftBattleZones zones = Current.Rival.Zones; zones.LeaveTimeOf(ghostZoneCursor) <= elapsed; ghostZoneCursor++)
            zoneMesh?.Flash(ghostZoneCursor, zones.GradeOf(ghostZoneCursor));
    }

    void HideGhost()
    {
        (ghostStart, ghostZoneCursor) = (null, 0);
        ghost?.Hide();
    }
}
