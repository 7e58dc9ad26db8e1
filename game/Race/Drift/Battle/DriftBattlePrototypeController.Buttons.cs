using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.Race;

// What the player may do between the runs.
public sealed partial class DriftBattlePrototypeController
{
    /// <summary>Only a run that was seen before can be skipped.</summary>
    public bool CanSkipRivalRun => HasRivalTarget && IsRewatch && WatchingRival;

    public void SkipRivalRun()
    {
        if (!CanSkipRivalRun) return;
        Info("Re-watch skipped.");
        StopStaging();
        handBack = true;
        BeginAttempt();
    }

    /// <summary>The verdict's first button: another try, the next stretch or the match again, whichever comes next.</summary>
    public void OnRetryPressed()
    {
        if (!IsMatch) BeginAttempt();
        else if (MatchOver) RetryMatch();
        else if (StretchDecided) NextStretch();
        else RetryStretch();
    }

    public void OnWatchPressed()
    {
        if (!IsMatch || !(StretchDecided || MatchOver)) BeginRivalRun();
    }

    public void NextStretch()
    {
        if (!IsMatch || MatchOver || HasQuit || !StretchDecided) return;
        match.GoOn();
        BeginStretch();
    }

    /// <summary>Drives the stretch again. If it was decided, that no longer counts.</summary>
    public void RetryStretch()
    {
        if (!IsReady || Phase == BattlePhase.Waiting || !CanRestartStretch) return;
        if (IsMatch && StretchDecided)
        {
            match.Reopen();
            StretchRetried.Raise(StretchIndex);
        }
        Info($"Retry stretch {StretchIndex + 1}: nothing counted from the last run. Match {PlayerStretchWins}-{RivalStretchWins}.");
        BeginAttempt();
    }

    /// <summary>A match that is decided stays so; only its results offer another.</summary>
    public bool CanRestartStretch => !(IsMatch && MatchOver) && !LessonPassed;

    /// <summary>It goes on to its last scene by itself.</summary>
    bool LessonPassed => careerShow && careerWon;

    /// <summary>The pause menu's restart.</summary>
    public void RestartStretch()
    {
        if (!IsReady) return;
        if (!WatchingRival)
        {
            RetryStretch();
            return;
        }
        StopStaging();
        if (!HasRivalTarget) rivalTries = 0;
        BeginCurrentRun();
    }

    public void RetryMatch()
    {
        if (!IsMatch || !MatchOver || HasQuit || (CareerLesson && MatchWon)) return;
        StoryRaceContext.ResetResult();
        if (CareerLesson) MapCareerEvents.BeginAttempt(careerConfig, runId: null);
        attemptSettled = false;
        MatchRetried.Raise();
        ClearMatch();
        BeginStretch();
    }

    /// <summary>A match that is over stays as it is, and one of the side work that is left does not count.</summary>
    public bool QuittingLoses => CareerLesson && !attemptSettled && !careerConfig.IsSideWork;

    /// <summary>The picture stays as it is until a cover hides it.</summary>
    public void QuitMatch()
    {
        if (HasQuit) return;
        HasQuit = true;
        StopStaging();
        bot.OrNull()?.SetRaceActive(false);
        Phase = BattlePhase.Waiting;
        if (CareerLesson && !attemptSettled) Report(won: false, "quit");
        Info($"Quit on stretch {StretchIndex + 1}, match {PlayerStretchWins}-{RivalStretchWins}.");
        BattleQuit.Raise();
        MenuNavigator.Instance?.EndRun();
    }

    void BeginStretch()
    {
        attempt = rivalTries = 0;
        gatesPending = true;
        BeginCurrentRun();
    }

    void BeginCurrentRun()
    {
        if (HasRivalTarget) BeginAttempt();
        else BeginRivalRun();
    }
}
