using Vantor.Cutscenes;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.Race;

// Who won a stretch and the match, and who is told.
public sealed partial class DriftBattlePrototypeController
{
    const float LossReadSeconds = 1.8f, WinReadSeconds = 4f;    // a lost score comes back after the talk

    // What is still to be announced once the player's car has come to rest.
    bool stretchAnnounce, matchAnnounce, careerShow, careerWon, lossHeard;
    float verdictSeconds;

    bool RivalCrashIsDue => IsMatch && CareerLesson && !IsRewatch && !attemptSettled && bot.IsAlive()
        && Current.Section.rivalCrashAt is > 0f and var place
        && bot.Car.RoadDistance >= place && bot.Car.RoadDistance < Current.Section.judgedEnd;

    /// <summary>Whoever reaches the end beats a rival who is not there, or of whose points none count any more.</summary>
    int PointsToBeat => HasRivalTarget && Current.Rival.Points.CountedShare > 0f ? RivalTotal : -1;

    public void ResolveStretch() => ResolveStretch(Current.Player.Valid, PlayerTotal, PointsToBeat);

    public void ResolveStretch(bool valid, int you, int them)
    {
        if (!valid || you == them)
        {
            Info($"Stretch {StretchIndex + 1} {(valid ? "tied" : "invalid")}: drive it again. Match {PlayerStretchWins}-{RivalStretchWins}.");
            return;
        }
        if (!match.Decide(you, them)) return;
        string outcome = !MatchOver ? "" : MatchWon ? ", MATCH WON" : ", MATCH LOST";
        Info($"Stretch {StretchIndex + 1} {(you > them ? "won" : "lost")} {you} to {them}. Match {PlayerStretchWins}-{RivalStretchWins}{outcome}.");
        stretchAnnounce = true;
        matchAnnounce = MatchOver;
        if (!MatchOver) return;
        if (CareerLesson && !attemptSettled) Report(MatchWon, MatchWon ? "pass" : MapCareerEvents.LostOnPoints);
        MatchDecided.Raise(MatchWon);
    }

    void GiveWay(DriftBattlePoints rival)
    {
        if (CareerLesson) rival.CountedShare = PlayerSupport.DriftPointsLeft(careerConfig);
    }

    void SettleLesson()
    {
        if (attemptSettled) return;
        (int you, int them) = (PlayerTotal, PointsToBeat);
        careerWon = Current.Player.Valid && HasRivalTarget && you > them;
        careerShow = true;
        Report(careerWon, !Current.Player.Valid ? "invalid" : careerWon ? "pass" : you == them ? "tie" : MapCareerEvents.LostOnPoints);
    }

    void Report(bool won, string cause)
    {
        attemptSettled = true;
        MapCareerEvents.CompleteLesson(careerConfig, won, cause);
    }

    /// <summary>The story has the rival lose his car here, and with it the match.</summary>
    void SettleRivalCrash()
    {
        match.WinAtOnce();
        Phase = BattlePhase.Waiting;
        var car = bot.Car;
        Info($"{RivalDriver!.DisplayName} lost it at {car.RoadDistance:F1} m (lateral {car.LateralOffset:F2} m, {car.ActualSpeed:F1} m/s) on "
            + $"stretch {StretchIndex + 1}. Match {PlayerStretchWins}-{RivalStretchWins}, MATCH WON (cause rival_crash).");
        Report(won: true, "rival_crash");
        MatchDecided.Raise(true);
        EndSpectating();
        if (PlayWinScene(scene => RaceCutsceneWorld.AtRival(road, player, car, scene), WinAndLeave)) return;
        bot.SetRaceActive(false);
        WinAndLeave();
    }

    void Announce()
    {
        if (stretchAnnounce) StretchSettled.Raise(match.Row(StretchIndex));
        if (matchAnnounce)
        {
            MatchSettled.Raise(MatchWon);
            if (CareerLesson && MatchWon) ShowMatchWin();
            else if (CareerLesson) TalkOfTheLoss();
        }
        stretchAnnounce = matchAnnounce = false;
    }

    /// <summary>The teacher speaks up once his pupil has read the score. Below a win there is no button, so a tap anywhere says so.</summary>
    void AnnounceLesson()
    {
        if (!careerShow || Time.Frame <= 0f) return;
        verdictSeconds += Time.Frame;
        bool isRead = careerWon && verdictSeconds >= LandingSkipGuardSeconds && Input.WasTapped;
        if (!isRead && verdictSeconds < (careerWon ? WinReadSeconds : LossReadSeconds)) return;
        careerShow = false;
        if (careerWon) WinAndLeave();
        else TalkOfTheLoss();
    }

    // Another try is half a minute away, and would end in the same words.
    void TalkOfTheLoss()
    {
        if (!lossHeard) PlayTrigger(MapCareerEvents.Trigger.Loss, null);
        lossHeard = true;
    }

    void ShowMatchWin()
    {
        if (careerConfig.WinCutscene != null) EndSpectating();
        if (!PlayWinScene(scene => RaceCutsceneWorld.AtCar(road, player, scene), WinAndShowResults)) WinAndShowResults();
    }

    bool PlayWinScene(Func<CutsceneDefinition, RaceCutsceneWorld> stage, Action goOn)
    {
        if (careerConfig.WinCutscene is not { } scene) return false;
        RaceCutsceneWorld world = stage(scene);
        if (CutsceneRunner.Play(scene, goOn, world)) return true;
        world.End();
        return false;
    }

    void WinAndLeave() => PlayTrigger(MapCareerEvents.Trigger.Win, MapCareerEvents.ReturnToMapAfterRun);

    void WinAndShowResults() => PlayTrigger(MapCareerEvents.Trigger.Win, static () => MenuNavigator.Instance?.ShowRunResults());

    void PlayTrigger(string trigger, Action? goOn) => MapCareerEvents.PlayTrigger(careerConfig.MapEventId, trigger, goOn);
}
