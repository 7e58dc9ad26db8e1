/*
 * Fetches the client config and turns it into the update lock, the service switches, the store
 * link and the optional update flag. Apply writes the lock and switches into OnlineStatus, whose
 * Changed event leads back into OnOnlineChanged. There the gate compares them with what it last
 * saw, requests a sync when something opened and starts rechecks when something closed. Fetch lets
 * one request run at a time, and FetchThrottled keeps its own calls a minute from the last
 * attempt.
 */
using Vantor.App;

namespace Vantor.Online;

/// <summary>
/// Reads which builds may go online and what the server has switched off, and reads again whenever that may have changed.
/// </summary>
public sealed class ClientUpdateGate : Component
{
    const string ConfigPath = "/rest/v1/rpc/get_client_config";
    const int TimeoutSeconds = 8;
    const int ResumeRecheckSeconds = 3600;
    const float RetryAfterFailureSeconds = 60;
    const float SwitchedOffRecheckSeconds = 300, SwitchedOffJitterSeconds = 60;

    static ClientUpdateGate? instance;

    // By the calendar: the game's own clocks stand still while it is minimised.
    long lastFetchAt;
    /// <summary>
    /// Starting a minute below zero means that the first throttled call need not wait.
    /// </summary>
    float lastAttemptAt = -RetryAfterFailureSeconds;
    bool fetching, fetchedOnce, refetchQueued, recheckRunning, wasRequired, wasMaintenance;
    int wasOffMask;

    public enum Tier { None, Optional, Required }

    public static event Action? Changed;

    public static bool UpdateAvailable { get; private set; }
    public static int MinOnlineBuild { get; private set; }
    public static int LatestBuild { get; private set; }
    public static string StoreUrl { get; private set; } = "";
    public static bool UpdateRequired => OnlineStatus.UpdateRequired;
    public static Tier Current => UpdateRequired ? Tier.Required : UpdateAvailable ? Tier.Optional : Tier.None;

    static bool IsSwitchedOff => OnlineStatus.Maintenance || OnlineStatus.FeaturesOffMask != 0;

    public static void Install() => StartupSceneGate.RunAfterBoot(InstallNow);

    public static void InstallNow() => instance ??= new Node("[ClientUpdateGate]").Add<ClientUpdateGate>();

    /// <summary>Reads again, but at most once a minute.</summary>
    public static void Refresh() => instance?.FetchThrottled();

    protected override void OnCreate() => Node.KeepAcrossScenes();

    protected override void OnFirstFrame() => Fetch();

    protected override void OnEnable() => OnlineStatus.Changed += OnOnlineChanged;

    protected override void OnDisable() => OnlineStatus.Changed -= OnOnlineChanged;

    protected override void OnPause(bool paused)
    {
        // lastFetchAt moves only when a config is applied. It starts at 0, so until the first
        // success each resume fetches without regard to how long the pause was.
        if (!paused && OnlineClock.NowUnix - lastFetchAt >= ResumeRecheckSeconds) Fetch();
    }

    /// <summary>
    /// The static values outlive the component, so they are cleared by hand, and a null instance
    /// lets InstallNow build a new one.
    /// </summary>
    protected override void OnDestroy()
    {
        instance = null;
        UpdateAvailable = false;
        MinOnlineBuild = 0;
        LatestBuild = 0;
        StoreUrl = "";
    }

    void Fetch()
    {
        // Returning here records no attempt, so a call made before the backend exists does not
        // hold back the next. Once a request starts, its time counts for the throttle even if it
        // fails.
        if (fetching || SupabaseBootstrap.Instance is not { } backend) return;
        (lastAttemptAt, fetching) = (Time.UnscaledNow, true);
        StartRoutine(backend.Send(new NetRequest
        {
            Channel = SupabaseLog.Net,
            Label = "client config",
            Path = ConfigPath,
            Json = $$"""{"p_platform":"{{SupabaseBootstrap.ClientPlatformHeader}}"}""",
            Auth = NetAuth.Anon,
            AllowWhenOutdated = true,
            TimeoutSeconds = TimeoutSeconds,
        }, response =>
        {
            fetching = false;
            if (response.Ok && WireJson.ReadOrDefault<ClientConfig>(response.Text) is { } config) Apply(config);
        }));
    }

    void FetchThrottled()
    {
        // An attempt at 100 and a call at 130 leave a wait of 30. Further calls in that time are
        // dropped, as the queued fetch will serve them too.
        float wait = lastAttemptAt + RetryAfterFailureSeconds - Time.UnscaledNow;
        if (wait <= 0) Fetch();
        else if (!refetchQueued) StartRoutine(FetchAfter(wait));
    }

    IEnumerator FetchAfter(float seconds)
    {
        refetchQueued = true;
        yield return Wait.RealSeconds(seconds);
        refetchQueued = false;
        Fetch();
    }

    void Apply(ClientConfig config)
    {
        (fetchedOnce, lastFetchAt) = (true, OnlineClock.NowUnix);
        (MinOnlineBuild, LatestBuild, StoreUrl) = (config.min_online_build, config.latest_build, config.store_url ?? "");
        // A failure here is logged and passed over, so that the lock and the switches below are
        // still set.
        try
        {
            SupabaseBootstrap.Instance.Records.ApplyRecordsConfig(config.records_epoch, config.record_resets);
        }
        catch (Exception exception)
        {
            Log.Warning($"[Update] Records epoch reconcile failed: {exception.Message}");
        }
        // MinOnlineBuild must be stored before this call: the Changed event raised from it runs
        // OnOnlineChanged, which compares the build with that minimum.
        OnlineStatus.SetUpdateRequired(ClientBuild.Number < MinOnlineBuild);
        OnlineStatus.SetServiceSwitches(config.maintenance, OnlineFeatures.MaskOf(config.features_off ?? []));
        ReportWhenOutdated();

        // With build 12, minimum 10 and latest 14, the availability check runs. With minimum 13
        // the update is required, which outranks the optional one, and no check is made.
        if (UpdateRequired || ClientBuild.Number >= LatestBuild) SetAvailable(false);
        else StoreUpdate.CheckAvailable(SetAvailable);
    }

    static void SetAvailable(bool value)
    {
        UpdateAvailable = value;
        Changed.Raise();
    }

    static void ReportWhenOutdated()
    {
        if (UpdateRequired) VantorAnalytics.TrackOnlineBlockedOutdated(ClientBuild.Number, MinOnlineBuild);
    }

    void OnOnlineChanged()
    {
        // The lock is on although the last config read does not ask for it, for instance build 12
        // with a minimum of 10. It was set from elsewhere, so the config is read again, and the
        // analytics report waits until the minimum is known.
        bool unconfirmed = UpdateRequired && ClientBuild.Number >= MinOnlineBuild;
        if (unconfirmed || !fetchedOnce && OnlineStatus.IsOnline) FetchThrottled();
        if (!unconfirmed) ReportWhenOutdated();

        bool cleared = wasRequired && !UpdateRequired;
        // A mask going from 6 to 4 leaves 6 & ~4 = 2, so a feature has reopened; going from 4 to 6
        // leaves 0.
        bool reopened = wasMaintenance && !OnlineStatus.Maintenance || (wasOffMask & ~OnlineStatus.FeaturesOffMask) != 0;
        (wasRequired, wasMaintenance, wasOffMask) = (UpdateRequired, OnlineStatus.Maintenance, OnlineStatus.FeaturesOffMask);
        // The last seen values are updated before the syncs are requested, so a status change
        // raised from them is compared with the new state.
        if (cleared) SupabaseBootstrap.Instance.RequestSync("update gate cleared");
        if (reopened) SupabaseBootstrap.Instance.RequestSync("service switch reopened");

        if (IsSwitchedOff && !recheckRunning) StartRoutine(RecheckWhileSwitchedOff());
        // When Apply set the maintenance flag, fetching is already false, so this queues another
        // read for when the minute is up, unless one is queued.
        if (OnlineStatus.Maintenance && !fetching) FetchThrottled();
        Changed.Raise();
    }

    /// <summary>
    /// One loop runs at a time, guarded by recheckRunning, and it ends once nothing is switched
    /// off. Its wait is drawn once, from 300 up to 360 seconds.
    /// </summary>
    IEnumerator RecheckWhileSwitchedOff()
    {
        recheckRunning = true;
        // Each game waits its own while, so that they do not all come back at once.
        float wait = SwitchedOffRecheckSeconds + Chance.Source.NextSingle() * SwitchedOffJitterSeconds;
        while (IsSwitchedOff)
        {
            yield return Wait.RealSeconds(wait);
            // Asked again after the wait, since another fetch may have reopened everything
            // meanwhile.
            if (IsSwitchedOff) Fetch();
        }
        recheckRunning = false;
    }
}
