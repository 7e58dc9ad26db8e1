/*
 * Collects what is shown and offered after a run. Build makes a result with neutral defaults and
 * hands it to one reader, which overwrites what applies. Workshop jobs and finished drift battles
 * are complete after their reader, apart from the note on help. Other runs go through ReadRun,
 * which adds buttons, light order, stars and reasons for a loss. These later steps look at Tone,
 * Primary, Cast and HasDelta to see what the reader has settled, so they cannot come before it.
 */
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.UI.Race;

/// <summary>
/// Wreck counts as a loss in IsLoss, yet NoteWorstCorner accepts only Loss.
/// </summary>
public enum VerdictTone { Win, Loss, Wreck, Neutral }

/// <summary>
/// Decides which fields carry the value: HeroNumber for Time, in seconds, and for Count, HeroText
/// for Text, and the pip fields for Pips.
/// </summary>
public enum HeroKind { Time, Count, Text, Pips }

public enum PipIcon { Check, Strap, Box }

public enum DeltaTone { Good, Bad, Hot, Neutral }

public enum ResultAction
{
    None, Continue, Retry, PlayAgainRanked, Rematch, NextDriver, Leave, JobRetry, JobExit, DriftRetryMatch, DriftContinue, NextRoad,
}

/// <summary>What the results say about the run that has just ended, and what they offer next. Each kind of run has its reader.</summary>
public sealed partial class PostRaceResult
{
    public const string YouName = "YOU";
    const string ContinueLabel = "CONTINUE", RetryLabel = "RETRY", LeaveLabel = "LEAVE", NextRoadLabel = "NEXT ROAD";
    const string WaitingLabel = "WAITING", Syncing = "SYNCING";
    /// <summary>
    /// MostStaged includes the player: with him cast, three places are left for rivals.
    /// </summary>
    const int MostPips = 5, MostStaged = 4;

    public string Verdict = "FINISHED";
    public VerdictTone Tone = VerdictTone.Neutral;

    public HeroKind Hero;
    public string HeroCaption = "TIME", HeroText = "";
    public float HeroNumber;
    public int PipsFilled, PipsTotal;
    public PipIcon Pips;
    public bool ShowRankEmblem;

    public string Delta = "";
    /// <summary>
    /// NaN stands for no gap, because 0 is a real one.
    /// </summary>
    public float DeltaSeconds = float.NaN;
    public DeltaTone DeltaTone = DeltaTone.Neutral;

    /// <summary>
    /// Continue together with no Secondary tells ChooseActions that the reader has chosen nothing.
    /// </summary>
    public ResultAction Primary = ResultAction.Continue, Secondary;
    public string PrimaryLabel = ContinueLabel, SecondaryLabel = "";
    public bool PrimaryInteractable = true;

    public List<StagedCar> Cast = [];
    public string GateOpened = "", WorstCorner = "", Help = "";

    /// <summary>Why it was lost and what helps, the most useful first.</summary>
    public List<string> LossReasons = [];

    public bool IsDriftBattle;
    public List<DriftBattleStretchRow> BattleRows = [];
    public string BattleRivalName = "RIVAL";

    /// <summary>
    /// Guards a gap or text already written against later, less exact ones, such as the distance in
    /// metres.
    /// </summary>
    public bool HasDelta => !float.IsNaN(DeltaSeconds) || Delta != "";
    public bool IsLoss => Tone is VerdictTone.Loss or VerdictTone.Wreck;

    /// <summary>The other player is still on the road.</summary>
    public bool IsUndecided => Verdict == WaitingLabel;

    /// <summary>The player has asked for this road on the command line, and wants to drive on. Back leads to the menus.</summary>
    public static bool IsDirectDrive => DriveSetup.Current != null && MenuNavigator.Instance is { ActiveTicket.Kind: RunKind.Debug };

    /// <summary>
    /// A drift battle that was quit or is not over goes to ReadRun like any other run. The help is
    /// noted last, when the verdict stands.
    /// </summary>
    public static PostRaceResult Build(float elapsed)
    {
        var result = new PostRaceResult { HeroNumber = elapsed };
        RaceConfig? config = StoryRaceContext.Active;
        if (config is { IsWorkshopJob: true } && PartsRunDirector.Instance is { HasResult: true, LastResult: var job } director)
            result.ReadWorkshopJob(config, director.Course, job);
        else if (config is { IsDriftBattle: true }
            && DriftBattlePrototypeController.Instance is { IsMatch: true, MatchOver: true, HasQuit: false } match)
            result.ReadDriftBattle(config, match.MatchWon, match.PlayerStretchWins, match.RivalStretchWins,
                Enumerable.Range(0, match.StretchCount).Select(match.GetStretchRow), match.RivalDriver?.DisplayName);
        else result.ReadRun(config, elapsed);
        result.NoteHelp(config);
        return result;
    }

    /// <summary>
    /// The worst corner has to be noted before NoteLoss, because Tell puts it into the reason about
    /// corners.
    /// </summary>
    void ReadRun(RaceConfig? config, float elapsed)
    {
        Read(config, elapsed);
        ChooseActions(config);
        if (Cast.Count == 0) AddPlayer(lit: true);
        // Brings the lit cars to the front. The sort is stable, so the others keep the order in
        // which they were cast.
        Cast = [.. Cast.OrderByDescending(member => member.Lit)];
        NoteStars();
        if (RunAnalysisRecorder.LastRun is { } run)
            NoteWorstCorner(elapsed, run.TotalTime, run.Corners.Select(corner => (corner.CornerIndex, corner.TimeLost)));
        // The rival's finish ended the race, so the player has no time.
        if (RaceSession.Instance is { EndedByRival: true } && RaceEndReport.Cause == RaceEndCause.FinishLine) HeroCaption = "RIVAL'S TIME";
        // What the garage can mend is named first.
        if (RaceSession.Instance is { HasOpponents: true } session)
            NoteLoss(tunable: config is not { LoanerCar: not null },
                RaceLossReport.BuildGap(session.FightLog), session.LossFirst, session.LossSecond);
    }

    /// <summary>
    /// The first match wins, so the order counts: a chase or ranked race that also has a config
    /// must not reach ReadStory. A config without an outcome falls through to the tests below it.
    /// </summary>
    void Read(RaceConfig? config, float elapsed)
    {
        if (GameManager.IsTwoPlayerRace) ReadOnline();
        else if (config is { IsChase: true }) ReadChase(config);
        else if (RankedContext.IsActive) ReadRanked();
        else if (VersusContext.IsActive) ReadVersus();
        else if (DailyRaceContext.IsActive) ReadDaily(elapsed);
        else if (config != null && StoryRaceContext.LastOutcome != RaceOutcome.None) ReadStory(config, elapsed);
        else if (DriftCompetitionDirector.IsDriftCompetition)
            ReadDriftCompetition(DriftCompetitionDirector.Instance?.Scorer?.RunScore ?? StoryRaceContext.LastScore);
        else if (RaceSession.Instance is { HasOpponents: true } session) ReadRace(session);
        else ReadTimeTrial(elapsed);
    }

    void ChooseActions(RaceConfig? config)
    {
        // Buttons chosen by a reader are left alone, and without a permitted retry the plain
        // "CONTINUE" stays.
        if (Primary != ResultAction.Continue || Secondary != ResultAction.None || !RetryAllowed(config)) return;
        if (IsDirectDrive) (Primary, PrimaryLabel) = (ResultAction.NextRoad, NextRoadLabel);
        if (IsLoss)
        {
            // Moves the first button to second place before the retry takes it over. On a direct
            // drive that is "NEXT ROAD". A mission that forces a retry gets no second button.
            if (config is not { IsMissionRace: true, ForceRetryOnLoss: true }) (Secondary, SecondaryLabel) = (Primary, PrimaryLabel);
            (Primary, PrimaryLabel) = (ResultAction.Retry, RetryLabel);
        }
        else if (IsDirectDrive || DailyRaceContext.IsActive || Online.RecordsRaceContext.Active || config is { IsPlayerCustomRace: true })
            (Secondary, SecondaryLabel) = (ResultAction.Retry, RetryLabel);
    }

    static bool RetryAllowed(RaceConfig? config)
    {
        if (GameManager.IsTwoPlayerRace || RankedContext.IsActive || VersusContext.IsActive) return false;
        if (config is { IsDrivingTutorial: true } || SideWork.IsGone(config) || DailyIsOver) return false;
        // A mission race can be repeated only while it is not won and the story still waits for a
        // race.
        return config is not { IsMissionRace: true }
            || (StoryRaceContext.LastOutcome != RaceOutcome.Win && StoryMissionFlow.IsAwaiting(MissionStageType.Race));
    }

    /// <summary>
    /// Speaks only when a star was just awarded and the total equals a threshold exactly: at 5
    /// needed stars, a total of 5 tells it and 6 does not.
    /// </summary>
    void NoteStars()
    {
        int stars = CareerStars.Total;
        if (!StoryRaceContext.LastStarAwarded || stars == 0) return;
        if (stars == PrologueProgress.VurovStarsRequired && PrologueProgress.VurovUnlocked) GateOpened = "VUROV IS READY";
        else if (MapCareerEvents.All.Any(pin => MapCareerEvents.StarsRequired(pin) == stars)) GateOpened = "NEW EVENT OPEN";
    }

    void Decide(bool won, string wonVerdict, string lostVerdict) =>
        (Verdict, Tone) = won ? (wonVerdict, VerdictTone.Win) : (lostVerdict, VerdictTone.Loss);

    /// <summary>
    /// Zero or less is good, so equalling a time is not shown as a failure.
    /// </summary>
    void SetGap(float seconds) => (DeltaSeconds, DeltaTone) = (seconds, seconds <= 0f ? DeltaTone.Good : DeltaTone.Bad);

    void SetScore(float score) => (Hero, HeroCaption, HeroNumber) = (HeroKind.Count, "SCORE", score);

    /// <summary>
    /// The total is limited first, since it bounds the filled pips: 6 of 7 becomes 5 of 5. A total
    /// of 0 becomes 1.
    /// </summary>
    void SetPips(string caption, PipIcon icon, long filled, int total)
    {
        Hero = HeroKind.Pips;
        HeroCaption = caption;
        Pips = icon;
        PipsTotal = Math.Clamp(total, 1, MostPips);
        PipsFilled = (int)Math.Clamp(filled, 0, PipsTotal);
    }

    /// <summary>
    /// Without a player car nothing is cast, so Cast can stay empty even after this call.
    /// </summary>
    void AddPlayer(bool lit, string name = YouName, string? value = null)
    {
        if (GameManager.Instance?.PlayerCar.OrNull() is { } car) Cast.Add(new() { Car = car, Lit = lit, Name = name, Value = value });
    }

    /// <summary>
    /// Adds the member only if the ghost car can stage a finish; no car is set, as the member is
    /// marked as playback.
    /// </summary>
    void AddPlayback(string name, StageRole role, bool lit, string? value)
    {
        var member = new StagedCar { IsPlayback = true, Role = role, Lit = lit, Name = name, Value = value };
        if (GhostCar.Instance is { CanStageFinish: true }) Cast.Add(member);
    }

    static string RivalName(string? name) => string.IsNullOrEmpty(name) ? "RIVAL" : name.ToUpperInvariant();

    /// <summary>
    /// Invariant, so the decimal point does not change with the language: 1.3 becomes "+1.300".
    /// </summary>
    static string Behind(float seconds) => FormattableString.Invariant($"+{seconds:0.000}");
}
