using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

/// <summary>
/// The duel over a drift battle: the tug bar, the zones' grades, and the panels between the runs. It also serves a records run through
/// zones. Everything on it moves in real time, so that a pause does not stop it.
/// </summary>
public sealed partial class DriftBattleHud : Component
{
    public static readonly Color PenaltyColor = new(1f, 0.38f, 0.33f), YouColor = new(0.349f, 0.851f, 1f);
    public static readonly Color RivalColor = new(1f, 0.294f, 0.361f), WonColor = new(0.451f, 1f, 0.6f);

    const int NotShown = -1;

    [Authored] DriftTugBar tugBar;
    [Authored] Text zoneCountText, matchText;
    [Authored] Button skipButton;

    /// <summary>What the HUD hides while it steps aside for the rival or a verdict.</summary>
    [Authored] Node[] hideWhileWatching = [];

    Node[] hiddenWhileAside = [];
    (int, int, int, int) matchKey;
    (int, int) zoneKey;
    bool watching, finishPending;

    /// <summary>The verdict's buttons.</summary>
    public event Action RetryRequested, WatchRequested;

    public event Action<int> ZoneGraded;

    /// <summary>True when the penalty was the player's own.</summary>
    public event Action<bool> WallPenaltyShown;

    public string RivalName { get; private set; } = "RIVAL";

    /// <summary>The HUD makes room for the rival's run or for the end of the player's.</summary>
    public bool SteppedAside { get; private set; }
    public bool Parked => SteppedAside && !watching;
    public DriftTugBar TugBar => tugBar;

    static DriftBattlePrototypeController? Battle => DriftBattlePrototypeController.Instance;

    bool FinishMayOpen => Battle is { HasQuit: false } battle && !StoryStates.CutsceneActive && !StoryStates.DialoguePlaying
        && !(battle.CareerLesson && battle.MatchWon);

    public bool AsksPlayer => Node.IsActiveInTree && (PanelShown || verdictRoot.Node.Active || skipButton.Node.Active);

    bool PanelShown => IsPaused || StretchCardShown;

    /// <summary>A panel leads only to the next run. Who would rather leave goes back, to the pause.</summary>
    bool OffersRun => !IsPaused && !StoryStates.DialoguePlaying
        && (StretchCardShown || (verdictRoot.Node.Active && retryButton.Node.Active));

    public static void SkipRivalRun() => Battle?.SkipRivalRun();

    public void SetShown(bool shown)
    {
        if (shown == Node.Active) return;
        if (!shown)
        {
            HideMessages();
            HideVerdict();
            ClosePause();
        }
        Node.Active = shown;
    }

    public void SetRivalName(string? displayName)
    {
        if (string.IsNullOrEmpty(displayName) || displayName == RivalName) return;
        RivalName = displayName;
        tugBar.SetRivalName(displayName);
        if (turnCueLeft <= 0f) LabelWatch();
    }

    /// <param name="total">The number of stretches; a single one needs no line.</param>
    public void SetMatch(int number, int total, int yourWins, int rivalWins)
    {
        if (PanelShown) return;
        ScreenBehaviour.SetShown(matchText, total >= 2);
        if (matchKey == (number, total, yourWins, rivalWins)) return;
        matchKey = (number, total, yourWins, rivalWins);
        matchText.Value = $"STRETCH {number} OF {total} · {yourWins}-{rivalWins}";
    }

    public void SetZoneCount(int hits, int total)
    {
        if (PanelShown) return;
        ScreenBehaviour.SetShown(zoneCountText, total > 0);
        if (zoneKey == (hits, total)) return;
        zoneKey = (hits, total);
        zoneCountText.Value = $"ZONES {hits}/{total}";
        tugBar.MarkLayoutDirty();
    }

    /// <summary>Under a panel there is no room for them.</summary>
    void HideCounts()
    {
        ScreenBehaviour.SetShown(matchText, false);
        ScreenBehaviour.SetShown(zoneCountText, false);
    }

    /// <param name="parked">The player's run is over or void, and the next has not begun.</param>
    public void SetWatching(bool rival, bool parked)
    {
        if (rival && !watching)
        {
            HideVerdict();
            LabelWatch();
        }
        // What was called out to one driver is not meant for the other.
        if (rival != watching) HideMessages();
        watching = rival;
        SetAside(rival || parked);
        watchRoot.Active = watching || turnCueLeft > 0f;
        ScreenBehaviour.SetShown(tugBar, !Parked);
    }

    protected override void OnCreate()
    {
        skipButton.BindWithSound(SkipRivalRun);
        BindVerdict();
        BindPause();
        plainWatchSize = watchLabel.FontSize;
    }

    protected override void OnEnable()
    {
        (matchKey, zoneKey) = ((NotShown, 0, 0, 0), (NotShown, 0));
        placed = false;
        HideMessages();
    }

    protected override void OnDisable()
    {
        ClosePause();
        SetAside(false);
        tugBar.Node.Active = true;
        (watching, watchRoot.Active, turnCueLeft) = (false, false, 0f);
    }

    protected override void OnFrame()
    {
        if (!placed) PlaceBar();
        PushScores();
        if (finishPending && FinishMayOpen)
        {
            finishPending = false;
            MenuNavigator.Instance?.ShowRunResults();
        }
        // A records run is paused like any other race.
        bool covered = IsPaused || finishPending || verdictRoot.Node.Active || StretchCardShown, mayPause = !covered && Battle != null;
        ScreenBehaviour.SetShown(pauseButton, mayPause);
        bool goesBack = MenuNavigator.BackPressedThisFrame() || Input.WasPressed(PadButton.Start);
        if (mayPause && (Time.Held || Input.WasPressed(Key.Escape) || Input.WasPressed(PadButton.Start))) OpenPause();
        else if (OffersRun && goesBack) OpenPause();
        else if (IsPaused && goesBack) Resume();
        if (pauseLeaving && Battle is not ({ IsCovering: true } or { HasQuit: true }))
        {
            // What was called out in the run that was given up waited through the pause, and is not meant for the next.
            HideMessages();
            (turnCueLeft, watchRoot.Active) = (0f, watching);
            ClosePause();
        }
        if (verdictRoot.Node.Active) PoseVerdict(Time.UnscaledFrame);
        if (!IsPaused) FadeMessages(Time.UnscaledFrame);
    }

    void PushScores()
    {
        if (DriftRecordZoneRun.Active is { } records)
        {
            tugBar.SetScores(records.Score, records.TargetAtProgress);
            return;
        }
        if (StretchCardShown || Battle is not { } battle) return;
        skipButton.Node.Active = watching && battle.CanSkipRivalRun;
        if (watching) tugBar.SetRivalOnly(battle.RivalLivePoints?.Total ?? 0);
        else if (battle.PlayerPoints is { } you)
            tugBar.SetScores(you.Total, battle.HasRivalTarget ? battle.RivalTargetPoints!.PointsAt(you.Progress01) : 0f);
    }

    void SetAside(bool aside)
    {
        if (aside == SteppedAside) return;
        SteppedAside = aside;
        Swap(ref hiddenWhileAside, aside ? hideWhileWatching : []);
    }

    /// <summary>Shows again what was hidden, and hides those of the others that are in sight.</summary>
    static void Swap(ref Node[] hidden, Node[] wanted)
    {
        foreach (Node node in hidden) ScreenBehaviour.SetShown(node.Rect(), true);
        hidden = Array.FindAll(wanted, static node => node.Active);
        foreach (Node node in hidden) ScreenBehaviour.SetShown(node.Rect(), false);
    }
}
