/*
 * Creates the client, wires it to game events and tears it down again. OnCreate claims the
 * Instance slot, builds the sync pass and its services and fills the fields from the cache; the
 * connection loop starts on the first frame. After that, frames poll the network and retry syncs,
 * and finished runs are passed to records, ranked and daily race.
 */
using Vantor.Race;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

/// <summary>
/// The game's one client of its server: session, requests, the sync pass and every online feature's calls, a file for each.
/// Everything runs on the main thread; every operation answers its callback once and throws nothing.
/// </summary>
public sealed partial class SupabaseBootstrap : Component
{
    [Authored] bool logDebugInfo = true;
    [Authored] SupabaseLogLevel logVerbosity = SupabaseLogLevel.Verbose;

    /// <summary>
    /// Null for the whole offline mode: SimulateOffline is derived from it, and code that
    /// dereferences it must rule that out first.
    /// </summary>
    ServerLink? link;
    SyncPass syncPass;
    PlayerIdentitySyncService identitySync;

    public static SupabaseBootstrap Instance { get; private set; }

    public RecordSync Records { get; private set; }

    internal ServerLink? Link => link;

    /// <summary>There is no server: every call is refused as offline, and results wait.</summary>
    [MemberNotNullWhen(false, nameof(link))]
    public bool SimulateOffline => link == null;

    /// <summary>Without a link the client plays offline, from its cache.</summary>
    public static SupabaseBootstrap Create(ServerLink? link) =>
        new Node(nameof(SupabaseBootstrap)).Add(new SupabaseBootstrap { link = link });

    protected override void OnCreate()
    {
        ApplyDefault(ReleaseLevel(logDebugInfo ? logVerbosity : SupabaseLogLevel.Errors));
        if (Instance.IsAlive())
        {
            Decide(Session, "Destroying this duplicate SupabaseBootstrap.", "A singleton instance already exists; a second one would race "
                + "the first for the same refresh token, and a rotated refresh token must never be used twice.");
            // The duplicate returns before its sync pass is built, so its OnFrame must not run in
            // the time before it is destroyed.
            Enabled = false;
            Node.Destroy();
            return;
        }
        Instance = this;
        Step(Session, "Waking up. This instance is now the Supabase singleton.");
        syncPass = new SyncPass(this);
        Records = new RecordSync(this, syncPass);
        identitySync = new PlayerIdentitySyncService(this);
        // Subscribed after the services exist, because handlers such as OnRunFinished use Records
        // straight away. Each subscription needs its counterpart in OnDestroy, or the event would
        // keep the destroyed client alive.
        FinishLineTrigger.RunStarted += OnDailyRaceStarted;
        FinishLineTrigger.RunFinished += OnRunFinished;
        CloudSyncRuntime.PlatformSignInChanged += OnPlatformSignInChanged;
        SaveCoordinator.DataReplaced += OnSaveReplaced;
        LoadStoredLocale();
        HydrateFromCache();
        Node.KeepAcrossScenes();
    }

    protected override void OnFirstFrame()
    {
        ProfileBadges.WornChanged += OnBadgeWorn;
        StartRoutine(ConnectionLoop());
    }

    protected override void OnFrame()
    {
        PollDeviceNetwork();
        syncPass.RetryWhenDue();
    }

    /// <summary>
    /// Acts on resume alone. The failure count is cleared first, so failures from before the pause
    /// do not weigh on the new attempt.
    /// </summary>
    protected override void OnPause(bool paused)
    {
        if (paused) return;
        probeFailures = 0;
        RequestReconnect("app resumed");
    }

    protected override void OnDestroy()
    {
        // A rejected duplicate leaves here: it never subscribed, and its Records and identitySync
        // were not created.
        if (Instance != this) return;
        ProfileBadges.WornChanged -= OnBadgeWorn;
        FinishLineTrigger.RunStarted -= OnDailyRaceStarted;
        FinishLineTrigger.RunFinished -= OnRunFinished;
        CloudSyncRuntime.PlatformSignInChanged -= OnPlatformSignInChanged;
        SaveCoordinator.DataReplaced -= OnSaveReplaced;
        Records.Dispose();
        identitySync.Dispose();
        // Unlike Records and identitySync, the recorder and the link may be null in a live client.
        rivalRecorder?.Dispose();
        link?.Dispose();
        Instance = null!;
    }

    void OnBadgeWorn() => RequestSync("badge worn");

    void OnRunFinished()
    {
        OnLeaderboardRunFinished();
        // Read once, so that records, ranked and daily race all judge the same run.
        var run = FinishedRun.Last;
        Records.OnRunFinished(run);
        OnRankedRunFinished(run);
        OnDailyRaceFinished(run);
    }
}
