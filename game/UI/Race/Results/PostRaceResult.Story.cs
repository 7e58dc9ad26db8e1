/*
 * Reads jobs, drift battles, drift competitions, chases and story races into the result. Build
 * calls the readers of jobs and drift battles directly, so these choose their own buttons; the
 * others are reached through ReadRun, which adds buttons and stars afterwards. ReadStory first
 * lets ReadDelivery or ReadStoryRace write, then overwrites parts of it for an expired clock, a
 * lost map event or a wreck, so its order matters. NoteHelp comes last in Build, since it tests
 * the final Tone and Verdict.
 */
using Vantor.AI;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Hud;

namespace Vantor.UI.Race;

// Races of the story and the career, chases, jobs and drift battles.
public sealed partial class PostRaceResult
{
    const string OutOfTime = "OUT OF TIME", SteerGently = "STEER EARLY, STEER SMALL";

    /// <summary>
    /// The course may be null; plain words then replace its grades, and the cargo is shown with
    /// straps.
    /// </summary>
    public void ReadWorkshopJob(RaceConfig config, PartsRunCourse course, PartsRunResult job)
    {
        // The clock goes before the grade: a job that ran out of time is not judged by its cargo.
        string lost = job.OutOfTime ? OutOfTime : course?.LossGrade ?? "LOST";
        Decide(job.Delivered, course?.DeliveredGrade ?? "DELIVERED", lost);
        SetPips("CARGO", course is { JobKind: WorkshopJobKind.PartsCollection } ? PipIcon.Box : PipIcon.Strap, job.Retained, job.Total);
        if (!job.OutOfTime) Delta = PostRaceScreenView.FormatTime(job.ReturnSeconds);
        // Only two or more impacts are counted in words; with fewer the first entry is empty.
        if (!job.Delivered && !job.OutOfTime)
            LossReasons = [job.Impacts > 1 ? Tell(new(RaceLossReason.WallTouches, job.Impacts)) : "", SteerGently];
        AddPlayer(lit: job.Delivered);

        // A lost job puts the retry first, unless the work is gone and cannot be driven again.
        bool retries = !job.Delivered && !SideWork.IsGone(config);
        (Primary, PrimaryLabel) = retries ? (ResultAction.JobRetry, RetryLabel) : (ResultAction.JobExit, ContinueLabel);
        if (retries) (Secondary, SecondaryLabel) = (ResultAction.JobExit, ContinueLabel);
        // A job that pays is over once it is delivered.
        else if (job.Retained < job.Total && config is not { IsCareerJob: true })
            (Secondary, SecondaryLabel) = (ResultAction.JobRetry, RetryLabel);
    }

    public void ReadDriftBattle(
        RaceConfig config, bool won, int playerWins, int rivalWins, IEnumerable<DriftBattleStretchRow> stretches, string? rivalName)
    {
        Decide(won, "MATCH WON", "MATCH LOST");
        (IsDriftBattle, BattleRivalName, BattleRows) = (true, RivalName(rivalName), [.. stretches.Where(row => row.Decided)]);
        (Hero, HeroText) = (HeroKind.Text, $"{playerWins}-{rivalWins}");
        // Uses the name set above, where a missing one has already become "RIVAL".
        HeroCaption = $"<color=#59D9FF>YOU</color>  VS  <color=#FF4B5C>{BattleRivalName}</color>";
        Primary = ResultAction.DriftContinue;
        // A map event that was won is not offered again, a lost one is, as long as it is not gone.
        if ((!won || config is not { IsMapEvent: true }) && !SideWork.IsGone(config)) (Secondary, SecondaryLabel) = (ResultAction.DriftRetryMatch, "RETRY MATCH");
        if (!won && BattleRows.Exists(static row => DriftBattlePoints.HardlySlid(row.PlayerPoints, row.RivalPoints))) Delta = TutorialWords.MoreDrift;
        AddPlayer(lit: won);
        // ReadRun, which does this for other runs, is not called for a drift battle.
        NoteStars();
    }

    public void ReadDriftCompetition(int score)
    {
        Verdict = "RUN COMPLETE";
        SetScore(score);
    }

    void ReadChase(RaceConfig config)
    {
        ChaseSessionDirector chase = ChaseSessionDirector.Instance;
        // Either source is enough. The director may be null, and then the stored outcome decides
        // alone.
        bool reached = StoryRaceContext.LastOutcome == RaceOutcome.Win || chase is { CareerGoalReached: true };
        if (chase is { TracksScore: true })
        {
            Verdict = "CHASE OVER";
            SetScore(chase.TotalScore);
            // Equalling the best score is enough, but a score of zero is not.
            if (chase.TotalScore > 0 && chase.TotalScore >= chase.BestScore) (Delta, DeltaTone) = ("NEW BEST", DeltaTone.Good);
        }
        else
        {
            Decide(reached, "ALL CAUGHT", "GOT AWAY");
            SetPips("CAUGHT", PipIcon.Check, chase?.RivalsCaught ?? 0, chase == null ? 3 : config.ChaseTargetCount);
        }
        AddChaseField(chase, reached);
    }

    void AddChaseField(ChaseSessionDirector? chase, bool reached)
    {
        List<(BotDriver Bot, bool Caught)> rivals = [];
        chase?.CollectStageRivals(rivals);
        // The last rival still uncaught takes the light. With caught, free, free it is index 2;
        // with -1 nobody escaped and the player is lit.
        int escaped = reached ? -1 : rivals.FindLastIndex(rival => !rival.Caught);
        AddPlayer(lit: escaped < 0);
        for (int i = 0; i < rivals.Count && Cast.Count < MostStaged; i++)
        {
            (BotDriver bot, bool caught) = rivals[i];
            // Skips a car that is gone without shifting i, which must keep matching the index in
            // escaped.
            if (!bot.IsAlive()) continue;
            string name = RivalName(bot.DisplayName);
            Cast.Add(new() { Car = bot.Car, Role = StageRole.Rival, Lit = i == escaped, Caught = caught, Name = name });
        }
    }

    void ReadStory(RaceConfig config, float elapsed)
    {
        bool won = StoryRaceContext.LastOutcome == RaceOutcome.Win, wrecked = StoryRaceContext.LastDamageFailed;
        // A damage limit is what marks a delivery; the race reader is then not used.
        if (config.DamageLimit > 0f) ReadDelivery(won, wrecked);
        else ReadStoryRace(config, won, elapsed);
        // The clock ran out on the road, so the player has no time.
        if (RaceEndReport.Cause == RaceEndCause.TimeLimitExpired)
            (HeroCaption, HeroNumber) = (config.UsesGhost ? "GHOST TIME" : "TIME LIMIT", config.TargetTime);
        if (config.IsMapEvent && !won) NoteMapEventLoss(config);
        // Writes only if no gap or text is there yet, so it has to follow the readers.
        if (RaceSession.Instance is { HasOpponents: true } session) NoteDistance(session.Results);
        // A wreck comes last and replaces whatever verdict was set. Its tone still counts as a
        // loss, but not for the worst corner.
        if (!wrecked) return;

        (Verdict, Tone) = ("WRECKED", VerdictTone.Wreck);
        foreach (StagedCar member in Cast) member.Wrecked = member.Role == StageRole.You;
    }

    void ReadDelivery(bool won, bool wrecked)
    {
        float condition = Maths.Clamp01(StoryRaceContext.LastCondition01);
        Decide(won, "DELIVERED", OutOfTime);
        Delta = $"{CarHealthBar.Percent(condition)}%";
        // A wreck goes before the percentage. Otherwise a condition of 0.5 is still good and 0.49
        // is bad.
        DeltaTone = wrecked ? DeltaTone.Hot : condition >= 0.5f ? DeltaTone.Good : DeltaTone.Bad;
        if (wrecked) LossReasons = [SteerGently];
        AddPlayer(lit: won, RaceConfigFactory.CustomerCarName);
    }

    void ReadStoryRace(RaceConfig config, bool won, float elapsed)
    {
        Decide(won, "VICTORY", "DEFEAT");
        if (won && config.MissionId == PrologueProgress.FirstRunMissionId)
        {
            Verdict = "FIRST RUN COMPLETE";
            (Delta, DeltaTone) = (StoryRaceContext.LastStarAwarded ? "STARS UNLOCK CHALLENGES" : "", DeltaTone.Good);
        }

        if (config.IsDriftScored) ReadDriftScore(StoryRaceContext.LastScore, config.TargetScore);
        else if (RaceSession.Instance is { HasOpponents: true } session)
        {
            // AddRaceField casts the player itself, so going on would put him on stage twice.
            AddRaceField(session.Results, session.Entrants, won);
            return;
        }
        else if (IsDirectDrive) (Verdict, Tone) = ("FINISHED", VerdictTone.Neutral);    // nobody was beaten
        // The clock stopped the run short of the line, so there is no time to compare. The ghost has just arrived there.
        else if (RaceEndReport.Cause == RaceEndCause.TimeLimitExpired)
            (Delta, DeltaTone) = ($"{StoryRaceContext.LastMetresLeft:N0} M {(config.UsesGhost ? "BEHIND" : "LEFT")}", DeltaTone.Bad);
        else if (!HasDelta && (config.TargetTime > 0f ? config.TargetTime : PreviousBest) is { } target) SetGap(elapsed - target);
        AddPlayer(lit: won);
    }

    /// <summary>
    /// Without a target there is no delta. A score of 4200 against 5000 gives "-800", and an exact
    /// hit "+0".
    /// </summary>
    void ReadDriftScore(int score, int target)
    {
        SetScore(score);
        if (target <= 0) return;
        (Delta, DeltaTone) = score >= target ? ($"+{score - target:N0}", DeltaTone.Good) : ($"-{target - score:N0}", DeltaTone.Bad);
    }

    /// <summary>
    /// Changes only the words; the losing tone stays. A timed event says "OUT OF TIME" only if the
    /// target was really exceeded.
    /// </summary>
    void NoteMapEventLoss(RaceConfig config)
    {
        if (config.UsesGhost) Verdict = "GHOST WAS FASTER";
        else if (config.IsTimedTarget && config.TargetTime > 0f && config.TargetTime < StoryRaceContext.LastTime) Verdict = OutOfTime;
    }

    internal void NoteHelp(RaceConfig? config)
    {
        if (IsLoss && config is { IsMapEvent: true } && HelpComes(config)) Help = "HELP NEXT TIME";
    }

    /// <summary>
    /// Tells whether the next try will be easier, by softer opposition or by a higher assist tier
    /// than this run had.
    /// </summary>
    bool HelpComes(RaceConfig config)
    {
        if (PlayerSupport.ResistanceOf(config) < 1f) return true;
        // Until then only a clock is loosened.
        if (config.IsDriftBattle || (config.IsWorkshopJob && Verdict != OutOfTime)) return false;
        int tier = MapCareerEvents.AssistTierFor(config);
        if (config.AssistTier >= tier) return false;
        if (MapCareerEvents.Find(config.MapEventId) is not { Kind: MapEventKind.GhostChallenge }) return true;
        // A higher tier helps against a ghost only if it starts later than now. The delay is taken
        // off first: a target of 62 with a delay of 2 passes 60.
        return MapCareerEvents.GhostDelayFor(tier, config.TargetTime - config.GhostStartDelay) > config.GhostStartDelay;
    }
}
