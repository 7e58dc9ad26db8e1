/*
 * Ties the service to the engine's callbacks and to the events of the economy, saves, story,
 * dialogues and tutorials. OnCreate subscribes and OnDestroy undoes it, while OnFrame drives
 * RunTelemetry. Loading the main scene binds the runs to its GameManager and takes the first
 * wallet snapshot, which sets the reputation that later changes are measured from. Pausing and
 * quitting write a waiting run end, then a summary, and then flush and finish the journal.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.Story.Dialogue;
using static Vantor.App.AnalyticsNames;

namespace Vantor.App;

// What the service hears by itself: the application's comings and goings, money and the story.
public sealed partial class VantorAnalytics
{
    RunTelemetry runs;
    double foregroundStartedAt = Time.Real;
    /// <summary>
    /// Null until the first snapshot. Until then OnWalletChanged has nothing to compare with and
    /// stays silent.
    /// </summary>
    int? lastXp;

    internal void TrackWalletSnapshot(string reason)
    {
        if (!collectionAllowed) return;
        Track("wallet_snapshot", ("cash_balance", StoryEconomy.Cash), ("gold_balance", ClubEconomy.Gold), ("reputation", StoryEconomy.Xp),
            ("snapshot_reason", reason));
        // The snapshot becomes the new baseline, so reputation it has already shown is not
        // reported again as a change.
        lastXp = StoryEconomy.Xp;
        RefreshUserProperties();
        journal.Flush();
    }

    protected override void OnCreate()
    {
        // Made here and not in a field initializer, because it needs this instance.
        runs = new RunTelemetry(this);
        Scenes.Loaded += OnSceneLoaded;
        StoryEconomy.Changed += OnWalletChanged;
        ClubEconomy.Changed += OnWalletChanged;
        EconomyLedger.Recorded += OnLedgerEntry;
        EconomyTelemetry.Emitted += OnEconomyEvent;
        SaveTelemetry.Emitted += OnSaveEvent;
        StoryMissions.Changed += OnStoryChanged;
        LocalizationService.Changed += RefreshUserProperties;
        DialoguePlayer.DialogueStarted += OnDialogueStarted;
        DialoguePlayer.DialogueProgressed += OnDialogueProgressed;
        DialoguePlayer.DialogueFinished += OnDialogueFinished;
        ContextualTutorialService.TutorialStarted += OnTutorialStarted;
        ContextualTutorialService.TutorialStepShown += OnTutorialStepShown;
        ContextualTutorialService.TutorialCompleted += OnTutorialCompleted;
    }

    /// <summary>
    /// Must mirror OnCreate line for line. The events belong to types that outlive this component,
    /// so a handler left behind would keep it in memory and go on being called.
    /// </summary>
    protected override void OnDestroy()
    {
        runs.Bind(null);
        Scenes.Loaded -= OnSceneLoaded;
        StoryEconomy.Changed -= OnWalletChanged;
        ClubEconomy.Changed -= OnWalletChanged;
        EconomyLedger.Recorded -= OnLedgerEntry;
        EconomyTelemetry.Emitted -= OnEconomyEvent;
        SaveTelemetry.Emitted -= OnSaveEvent;
        StoryMissions.Changed -= OnStoryChanged;
        LocalizationService.Changed -= RefreshUserProperties;
        DialoguePlayer.DialogueStarted -= OnDialogueStarted;
        DialoguePlayer.DialogueProgressed -= OnDialogueProgressed;
        DialoguePlayer.DialogueFinished -= OnDialogueFinished;
        ContextualTutorialService.TutorialStarted -= OnTutorialStarted;
        ContextualTutorialService.TutorialStepShown -= OnTutorialStepShown;
        ContextualTutorialService.TutorialCompleted -= OnTutorialCompleted;
    }

    protected override void OnFrame() => runs.Tick();

    protected override void OnPause(bool paused)
    {
        if (!paused)
        {
            // Foreground time is counted afresh from each return, so app_backgrounded tells the
            // length of the last stretch and not of the whole session.
            foregroundStartedAt = Time.Real;
            Track("app_foregrounded", OnScreen);
            RefreshUserProperties();
            return;
        }
        // No frame may follow to write a run that has just ended, so its level_end is written now,
        // before the summary.
        runs.FlushPendingEnd();
        Track("app_backgrounded", ("foreground_seconds", Math.Round(Time.Real - foregroundStartedAt, 2)), OnScreen);
        SumUp("background");
    }

    protected override void OnQuit()
    {
        runs.FlushPendingEnd();
        SumUp("quit");
    }

    /// <summary>
    /// Runs at each pause and again on quitting. The counters are not reset, so a later summary in
    /// the same launch includes what the earlier ones told.
    /// </summary>
    void SumUp(string reason)
    {
        Track("play_session_summary", ("exit_reason", reason), ("session_seconds", Math.Round(Time.Real - launchStartedAt, 2)),
            ("last_screen", currentScreen), ("screens_viewed", screensViewed), ("races_started", runs.RacesStarted), ("in_race", runs.InRace),
            ("dialogues_started", dialoguesStarted), ("open_dialogue_id", openDialogue?.Id ?? "none"),
            ("open_dialogue_line", openDialogueLine), ("tutorial_steps", tutorialStepsViewed));
        journal.Flush();
        journal.Finish();
    }

    void OnSceneLoaded(string scene)
    {
        Track("scene_reached", ("scene_name", Safe(scene)), ("load_mode", "single"), Elapsed);
        // Only the main scene has runs to follow. Binding again on each load swaps the former
        // GameManager for the present one.
        if (scene != MainScene) return;
        Track("main_scene_reached", Elapsed);
        runs.Bind(GameManager.Instance);
        TrackWalletSnapshot("main_scene");
    }

    void OnWalletChanged()
    {
        if (!collectionAllowed || lastXp is not { } before) return;
        // Cash and gold changes arrive here too, but only reputation is reported; currency
        // movements come through OnLedgerEntry. From 120 to 150 gives delta 30, balance 150.
        if (StoryEconomy.Xp != before) Track("reputation_changed", ("delta", StoryEconomy.Xp - before), ("balance", StoryEconomy.Xp));
        lastXp = StoryEconomy.Xp;
        RefreshUserProperties();
    }

    void OnStoryChanged()
    {
        if (!collectionAllowed) return;
        var (completed, total) = StoryMissions.ChapterProgress(StoryMissions.CurrentChapter);
        Track("story_progress_changed", ("chapter_id", Safe(StoryMissions.CurrentChapter?.id)), ("missions_completed", completed),
            ("missions_total", total), ("intro_complete", StoryMissions.IntroComplete), ("campaign_complete", StoryMissions.CampaignComplete));
        RefreshUserProperties();
    }

    /// <summary>
    /// The sign picks the event and the value is sent without it: -250 becomes a spend of 250.
    /// Widening to long first lets even the lowest int lose its sign without overflow. A zero
    /// amount counts as spending.
    /// </summary>
    static void OnLedgerEntry(LedgerEntry entry) => Track(entry.Amount > 0 ? "earn_virtual_currency" : "spend_virtual_currency",
        ("virtual_currency_name", entry.Currency switch { Currency.Gold => "gold", Currency.WorkshopPoints => "workshop_points", _ => "cash" }),
        ("value", Math.Abs((long)entry.Amount)), ("balance", entry.BalanceAfter),
        (entry.Amount > 0 ? "currency_source" : "currency_sink", entry.Flow), ("item_id", entry.Detail ?? ""), OnScreen);

    /// <summary>
    /// The screen goes last, so with 18 or more usable fields Track's limit cuts it off before any
    /// of the event's own.
    /// </summary>
    static void OnEconomyEvent(string name, EconomyTelemetry.Field[] fields) =>
        Track(name, [.. fields.Select(field => (field.Name, field.Value)), OnScreen]);

    static void OnSaveEvent(string name, SaveTelemetry.Field[] fields)
    {
        // These two kinds of save event are left out of the journal; every other kind passes under
        // its own name.
        if (name is SaveTelemetry.LocalCommit or SaveTelemetry.CloudSyncStarted) return;
        Track(name, [.. fields.Select(field => (field.Name, field.Value)), ("save_schema", 1L)]);
    }
}
