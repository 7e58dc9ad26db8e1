using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Multiplayer;

/// <summary>
/// The race that both players of a session share. Each device has one; the host's decides, and its values reach the guest's.
/// A guest only reports and asks.
/// </summary>
public sealed partial class MultiplayerRaceController : Component
{
    const string TemplatePath = "Multiplayer/MultiplayerRaceState";
    const float HostRttInterval = 0.5f;

    [Authored] float sendRate = 30f, sceneReadyTimeout = 30f, countdownLeadTime = 4f, finishTimer = 30f;
    [Authored] bool developmentDiagnostics;

    MultiplayerManager network;    // while it is spawned
    CarController_V2? localCar;
    RemoteVehicleProxy? remoteProxy;
    ulong remoteClientId = MultiplayerManager.NoClient;
    float nextHostRttAt;
    double lastFrameAt;

    /// <summary>Anything that a lobby shows may have changed.</summary>
    public event Action? LobbyChanged;
    public event Action? ResultsChanged;

    public static MultiplayerRaceController? Instance { get; private set; }

    /// <summary>A two-player race is set up, running or being looked back on.</summary>
    public static bool HasActiveRace => (OnlineRaceRecord.IsActive && MultiplayerSessionService.HasActiveSession)
        || Instance is { IsSpawned: true, Phase: >= MultiplayerPhase.LoadingRace and <= MultiplayerPhase.Results };

    public RaceClock Clock { get; } = new();
    public RemoteVehicleProxy? RemoteProxy => remoteProxy.OrNull();

    /// <summary>As the server knows them; it stays once they have gone.</summary>
    public string OpponentName { get; private set; } = "";

    /// <summary>It takes part in a session.</summary>
    public bool IsSpawned => network != null;
    public bool IsHost => network is { IsServer: true };
    public ulong LocalClientId => network?.LocalClientId ?? MultiplayerManager.NoClient;

    static GameManager Game => GameManager.Instance;
    static FinishLineTrigger Run => FinishLineTrigger.Instance;

    public static MultiplayerRaceController Create()
    {
        Template template = Assets.Load<Template>(TemplatePath) ?? throw new InvalidOperationException($"{TemplatePath} is missing.");
        Node node = template.Instantiate(null);
        node.KeepAcrossScenes();
        return node.Get<MultiplayerRaceController>()!;
    }

    /// <summary>Takes up its part in the session: the host opens the lobby, a guest introduces itself.</summary>
    internal void Spawn(MultiplayerManager manager)
    {
        network = manager;
        Clock.Reset(IsHost);
        GameLoop.FrameStarting += Clock.Tick;
        Game?.ContentSpawned += OnContentSpawned;
        FinishLineTrigger.RunFinished += OnRunFinished;
        OnlineRaceRecord.Changed += OnRecordChanged;
        network.ClientConnected += OnClientConnected;
        network.ClientDisconnected += OnClientDisconnected;
        if (IsHost)
        {
            EnsureSlot(LocalClientId);
            SetPhase(MultiplayerPhase.Lobby);
        }
        Introduce();
    }

    /// <summary>Ends with the session.</summary>
    internal void Despawn()
    {
        if (!IsSpawned) return;
        SettleLocalPay(sessionEnds: true);
        GameLoop.FrameStarting -= Clock.Tick;
        Game.OrNull()?.ContentSpawned -= OnContentSpawned;
        FinishLineTrigger.RunFinished -= OnRunFinished;
        OnlineRaceRecord.Changed -= OnRecordChanged;
        network.ClientConnected -= OnClientConnected;
        network.ClientDisconnected -= OnClientDisconnected;
        looks.Clear();
        network = null!;
        Instance = null;
        Node.Destroy();
        LobbyChanged.Raise();
    }

    protected override void OnCreate()
    {
        if (Instance.IsAlive()) Node.Destroy();
        else Instance = this;
    }

    protected override void OnDestroy()
    {
        Despawn();
        if (Instance == this) Instance = null;
    }

    protected override void OnFrame()
    {
        if (!IsSpawned) return;
        if (IsHost && remoteProxy.IsAlive() && Time.UnscaledNow >= nextHostRttAt)
        {
            nextHostRttAt = Time.UnscaledNow + HostRttInterval;
            Clock.SetHostRtt(network.RoundTripMs / 1000.0);
        }

        double now = Clock.Now;
        if (Phase == MultiplayerPhase.Racing)
        {
            if (!released && localCar.IsAlive()) Release(now);
            if (IsHost && FinishDeadline > 0 && now >= FinishDeadline) ExpireFinishTimer();
        }
        if (Phase == MultiplayerPhase.Countdown && !released) CountDown(now);
        RemoteProxy?.Render(Clock.Frame, Time.UnscaledFrame);
        lastFrameAt = now;
    }

    protected override void OnLateFrame()
    {
        if (!IsSpawned) return;
        if (!IsHost && Clock.PingDue()) SendClockPing();
        if (IsHost && pongPending) SendClockPong();
        SendSnapshotIfDue();
        PublishIfChanged();
        network.Flush();
        EmitDiagnosticsIfDue();
    }

    void OnPhaseChanged(MultiplayerPhase next)
    {
        SyncRecord();
        MultiplayerSessionService.Instance?.Lifecycle.SyncRacePhase(next);
        switch (next)
        {
            case MultiplayerPhase.Results:
                // Whoever joins now comes too late for the race, which did not fail to load.
                released = true;
                SettleLocalPay();
                if (IsHost) SeatTheNext();
                ResultsChanged.Raise();
                EndOverdueRun();
                break;
            case MultiplayerPhase.Racing when !released:
                // At once: after a while with the game minimised, the end of the session may be the next news.
                Release(Clock.Now);
                break;
            case MultiplayerPhase.Countdown:
                NotifyTeleport();
                break;
            case MultiplayerPhase.Lobby when !IsHost:
                // The call back to the lobby was lost with the connection.
                if (OnlineRaceRecord.IsActive) LeaveRace();
                // Whoever came during the host's race had no place yet, and is not known.
                Introduce();
                break;
        }
        LobbyChanged.Raise();
    }

    void ResetLocalRace()
    {
        // The rival's car goes with the road, behind the wipe.
        (remoteProxy, remoteClientId) = (null, MultiplayerManager.NoClient);
        localCar = null;
        (released, releasedAt, shownCountdown) = (false, 0, int.MinValue);
        hasLastSent = teleportPending = hasClientSnapshot = clientNearFinishSeen = false;
        pendingFinish = null;
        StopRoutine(loadRoutine);
        StopRoutine(loadNewsRoutine);
        StopRoutine(readyRoutine);
    }

    void DestroyRemoteCar()
    {
        remoteProxy.OrNull()?.Node.Destroy();
        (remoteProxy, remoteClientId) = (null, MultiplayerManager.NoClient);
    }
}
