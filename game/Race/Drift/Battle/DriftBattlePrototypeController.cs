using Vantor.AI;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>
/// A drift battle: on each stretch the rival drives first, and the player answers beside its ghost. The whole battle is one race run,
/// in which every run through a stretch is a wipe, a countdown and a judged drive.
/// </summary>
public sealed partial class DriftBattlePrototypeController : Component
{
    public enum BattlePhase
    {
        Waiting, RivalGrid, RivalRun, RivalLanding, AttemptGrid, Attempt, AttemptLanding, Verdict,

        /// <summary>An attempt that did not count is about to begin again.</summary>
        Retrying,
    }

    /// <summary>All that belongs to one stretch of the match.</summary>
    sealed class Stretch
    {
        public readonly DriftBattleSectionDefinition Section;
        public readonly DriftBattleZoneLayout Layout;
        public readonly DriftBattleRun Player, Rival, Rewatch;
        public readonly DriftBattleRivalTrace Trace = new();

        /// <summary>The rival's run has set the points to beat.</summary>
        public bool HasRival;

        public Stretch(DriftBattleSectionDefinition section)
        {
            (Section, Layout) = (section, new DriftBattleZoneLayout(section));
            Player = new(Layout);
            Rival = new(Layout);
            Rewatch = new(Layout);
        }

        public IEnumerable<DriftBattleRun> Runs => [Player, Rival, Rewatch];
        public float JudgedLength => MathF.Max(1f, Section.judgedEnd - Section.judgedStart);
    }

    public const string RaceTitle = "DRIFT BATTLE";

    const string ObjectName = "DriftBattlePrototype";

    /// <summary>The greatest drift angle by a car's stage of parts.</summary>
    static readonly float[] StageCeilings = [33f, 41f, 49f, 57f, 66f];

    Stretch[] stretches = [];
    DriftMatch match = new(stretches: 0, winsNeeded: 1);
    BotDriverDefinition? matchRival;
    RaceConfig careerConfig;
    CarController_V2 player;
    RaceTrack road;
    RaceTrackData? trackData;
    DriftCompetitionScorer playerScorer, rivalScorer;
    DriftBattleZoneMesh? zoneMesh;
    GameManager game;

    static DriftBattlePrototypeController() => GameLoop.Resetting += static () =>
    {
        StretchSettled = null;
        StretchRetried = null;
        MatchSettled = MatchDecided = null;
        MatchRetried = BattleQuit = null;
        AttemptVoided = null;
        PlayerStage = -1;
        RivalScoreSkillOverride = -1f;
    };

    public static event Action<DriftBattleStretchRow>? StretchSettled;

    /// <summary>With the stretch's index: its result counts no more.</summary>
    public static event Action<int>? StretchRetried;
    public static event Action<bool>? MatchSettled;

    /// <summary>To the drivers' records each match is a race: this ends it, with whether the player won, long before the run does.</summary>
    public static event Action<bool>? MatchDecided;

    /// <summary>Another match begins in the same run.</summary>
    public static event Action? MatchRetried;
    public static event Action<string>? AttemptVoided;
    public static event Action? BattleQuit;

    public static DriftBattlePrototypeController? Instance { get; private set; }

    /// <summary>For the makers: the stage whose drift angle the player gets, or -1 for the car's own.</summary>
    public static int PlayerStage { get; set; } = -1;

    /// <summary>For the makers: above 0, every rival's skill at scoring.</summary>
    public static float RivalScoreSkillOverride { get; set; } = -1f;

    public BattlePhase Phase { get; private set; }
    public bool IsMatch { get; private set; }
    public int StretchIndex => match.Stretch;
    public int StretchCount => stretches.Length;
    public int WinsNeeded => match.WinsNeeded;
    public int PlayerStretchWins => match.PlayerWins;
    public int RivalStretchWins => match.RivalWins;
    public bool StretchDecided => match.IsDecided;
    public bool MatchOver => match.IsOver;
    public bool MatchWon => match.IsWon;
    public bool MatchWonByPlayer => MatchWon;
    public bool HasQuit { get; private set; }

    /// <summary>The last attempt was not counted, for the reason given.</summary>
    public bool AttemptInvalid { get; private set; }
    public string InvalidReason { get; private set; } = "";

    /// <summary>The career hears of this battle, not only the player.</summary>
    public bool CareerLesson => careerConfig is { IsMapEvent: true };

    public bool WatchingRival => Phase is BattlePhase.RivalGrid or BattlePhase.RivalRun or BattlePhase.RivalLanding;

    public DriftBattleSectionDefinition? CurrentSection => Current?.Section;
    public DriftBattleZoneLayout? CurrentZoneLayout => Current?.Layout;
    public DriftBattleZones? WatchedZones => (WatchingRival ? rivalLive : Current?.Player)?.Zones;
    public CarController_V2? WatchedRivalCar => WatchingRival ? bot.OrNull()?.Car.OrNull() : null;

    public int PlayerTotal => Current?.Player.Points.Total ?? 0;
    public int RivalTotal => HasRivalTarget ? Current.Rival.Points.Total : 0;
    public DriftBattlePoints? PlayerPoints => Current?.Player.Points;
    public DriftBattlePoints? RivalTargetPoints => Current?.Rival.Points;
    public DriftBattlePoints? RivalLivePoints => rivalLive?.Points;
    public DriftBattleJudge? PlayerJudge => Current?.Player.Judge;
    public DriftBattleJudge? RivalTargetJudge => Current?.Rival.Judge;
    public DriftBattleZones? PlayerZones => Current?.Player.Zones;
    public DriftBattleZones? RivalTargetZones => Current?.Rival.Zones;
    public bool HasRivalTarget => Current is { HasRival: true };
    public DriftBattleRivalTrace? RivalTrace => Current?.Trace;

    public BotDriverDefinition? RivalDriver => matchRival ?? CurrentSection?.rivalDriver;

    public CarDefinition RivalCar =>
        matchRival?.PreferredCar ?? CurrentSection?.rivalCar ?? RivalDriver?.PreferredCar ?? SelectionState.SelectedCar;

    Stretch Current => StretchIndex < stretches.Length ? stretches[StretchIndex] : null!;
    bool IsReady => !HasQuit && player.IsAlive() && trackData != null;
    static bool IsRunUnderWay => FinishLineTrigger.IsRunUnderWay;

    /// <summary>One stretch by itself, as a lesson.</summary>
    public static DriftBattlePrototypeController Create(DriftBattleSectionDefinition section) => Spawn([section], 1, null, isMatch: false);

    /// <param name="rival">Drives every stretch, whatever the sections say.</param>
    public static DriftBattlePrototypeController? CreateMatch(
        IReadOnlyList<DriftBattleSectionDefinition> sections, int winsNeeded, BotDriverDefinition? rival) =>
        sections is { Count: > 0 } ? Spawn(sections, Math.Clamp(winsNeeded, 1, sections.Count), rival, isMatch: true) : null;

    /// <summary>Removes a battle that was prepared but whose race does not begin.</summary>
    public static void Discard() => Instance?.Node.DestroyNow();

    public DriftBattleStretchRow GetStretchRow(int index) => match.Row(index);

    public bool TryGetRivalGhostPosition(out Vector3 position)
    {
        position = Vector3.Zero;
        return ghost != null && ghost.TryGetPosition(out position);
    }

    public void SetPointsMultiplier(bool rival, float multiplier) =>
        (rival ? rivalLive?.Points : Current?.Player.Points)?.Multiplier = MathF.Max(0f, multiplier);

    protected override void OnEnable()
    {
        Instance = this;
        game = GameManager.Instance;
        game?.ContentSpawned += Bind;
        game?.StateChanged += OnStateChanged;
        FinishLineTrigger.RunStarted += OnRunStarted;
    }

    protected override void OnDisable()
    {
        game?.ContentSpawned -= Bind;
        game?.StateChanged -= OnStateChanged;
        FinishLineTrigger.RunStarted -= OnRunStarted;
        LeaveRace();
        LetGoOfHud();
        if (Instance == this) Instance = null;
    }

    protected override void OnDestroy() => zoneMesh?.Destroy();

    protected override void OnPhysicsStep()
    {
        if (Phase == BattlePhase.Waiting || !player.IsAlive() || !IsRunUnderWay) return;
        switch (Phase)
        {
            case BattlePhase.RivalRun: StepRivalRun(); break;
            case BattlePhase.RivalLanding: StepRivalLanding(); break;
            case BattlePhase.Attempt: StepAttempt(); break;
            case BattlePhase.Retrying: StepRetry(); break;
        }
    }

    protected override void OnFrame()
    {
        if (Phase == BattlePhase.AttemptLanding) StepAttemptLanding();
        else if (Phase == BattlePhase.RivalLanding && LandingHurried) EndRivalLanding();
        else if (Phase == BattlePhase.Verdict) AnnounceLesson();
        PlayGhost();
        lastFrame = Time.NowExact;
    }

    protected override void OnLateFrame() => FeedHud();

    static DriftBattlePrototypeController Spawn(
        IReadOnlyList<DriftBattleSectionDefinition> sections, int winsNeeded, BotDriverDefinition? rival, bool isMatch)
    {
        Discard();
        var battle = new Node(ObjectName).Add<DriftBattlePrototypeController>();
        battle.stretches = [.. sections.Select(static section => new Stretch(section))];
        battle.match = new DriftMatch(sections.Count, winsNeeded);
        battle.matchRival = rival;
        battle.IsMatch = isMatch;
        battle.playerScorer = new Node("PlayerPoints", battle.Node).Add<DriftCompetitionScorer>();
        battle.rivalScorer = new Node("RivalPoints", battle.Node).Add<DriftCompetitionScorer>();
        battle.zoneMesh = DriftBattleZoneMesh.Create(battle.Node);
        return battle;
    }

    static float CeilingOf(int stage) => stage < 0 ? 0f : StageCeilings[Math.Min(stage, StageCeilings.Length - 1)];

    static void Info(string text) => Log.Info("[DriftBattle] " + text);

    static void Warn(string text) => Log.Warning("[DriftBattle] " + text);
}
