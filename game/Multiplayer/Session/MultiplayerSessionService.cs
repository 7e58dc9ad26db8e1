using Vantor.Online;

namespace Vantor.Multiplayer;

/// <summary>This device's part in a two-player session: it hosts one or joins one by its code, and leaves it.</summary>
public sealed partial class MultiplayerSessionService : Component
{
    public const int MaxPlayers = 2, NetworkProtocolVersion = 3;
    public const string GameVersion = "vantor-online-v3", GameVersionProperty = "gameVersion";
    const int ShortestCode = 4;

    static readonly MultiplayerOperationResult Busy =
        MultiplayerOperationResult.Fail(MultiplayerFailure.ServiceFailure, "A multiplayer operation is already in progress.");

    readonly CancellationTokenSource lifetime = new();
    MultiplayerManager network;
    bool leftWhileLost;

    /// <summary>After each change of the phase, and at the end of each host, join, leave and reconnect.</summary>
    public event Action? StateChanged;

    /// <summary>Someone has come or gone.</summary>
    public event Action? PlayersChanged;

    public event Action<MultiplayerFailure, string>? Failed;

    public static MultiplayerSessionService? Instance { get; private set; }
    public static bool HasActiveSession => Instance is { Session: not null };

    public MultiplayerLifecycle Lifecycle { get; } = new();

    public MultiplayerSession? Session { get; private set; }

    public string JoinCode => Session?.Code ?? "";
    public bool IsHost => Session is { IsHost: true };
    public bool IsBusy { get; private set; }

    static SupabaseBootstrap Backend => SupabaseBootstrap.Instance;

    /// <summary>The persistent node that carries the connection and this service.</summary>
    public static void EnsureMultiplayerRoot()
    {
        if (Instance.IsAlive()) return;
        var root = new Node("MultiplayerNetworkRoot");
        root.KeepAcrossScenes();
        root.Add<MultiplayerManager>();
        root.Add<MultiplayerSessionService>();
    }

    /// <summary>A code without blanks, in capitals.</summary>
    public static string NormalizeJoinCode(string? code) =>
        string.IsNullOrWhiteSpace(code) ? "" : code.Trim().Replace(" ", "").ToUpperInvariant();

    public async Task<MultiplayerOperationResult> HostAsync()
    {
        if (IsBusy || Lifecycle.Phase != MultiplayerPhase.Offline) return Busy;
        return await Enter(MultiplayerPhase.CreatingSession, async () =>
        {
            Session = await WithSessionTimeout(RoomClient.Create(new() { [GameVersionProperty] = GameVersion }));
            await network.Connect(Session);
            await SpawnRaceStateAsync();
        });
    }

    public async Task<MultiplayerOperationResult> JoinAsync(string? joinCode)
    {
        if (IsBusy || Lifecycle.Phase != MultiplayerPhase.Offline) return Busy;
        string code = NormalizeJoinCode(joinCode);
        if (code.Length < ShortestCode)
            return MultiplayerOperationResult.Fail(MultiplayerFailure.InvalidCode, "Enter a valid session code.");
        return await Enter(MultiplayerPhase.JoiningSession, async () =>
        {
            Session = await WithSessionTimeout(JoinSessionWithStaleMembershipRecoveryAsync(code));
            if (Session.Properties.GetValueOrDefault(GameVersionProperty) != GameVersion)
            {
                await RoomClient.Leave(Session);
                throw new MultiplayerVersionException();
            }
            await network.Connect(Session);
        });
    }

    /// <summary>Never fails: whatever the server says, this device is out of the session afterwards.</summary>
    public async Task LeaveAsync()
    {
        // The search for the lost connection ends with the try under way, and then this device leaves.
        leftWhileLost = Lifecycle.Phase == MultiplayerPhase.Reconnecting;
        if (Lifecycle.Phase == MultiplayerPhase.Offline || IsBusy) return;
        IsBusy = true;
        Lifecycle.TryTransition(MultiplayerPhase.Disconnecting);
        try
        {
            if (Session != null) await WithTimeout(RoomClient.Leave(Session), LeaveTimeout);
        }
        catch (Exception exception) when (exception is RoomException or TimeoutException)
        {
            Log.Info($"[Multiplayer] The server did not hear that the session was left: {exception.Message}");
        }
        Session = null;
        network.Shutdown();
        OnlineRaceRecord.Clear();
        Lifecycle.Reset();
        Finish();
    }

    protected override void OnCreate()
    {
        if (Instance.IsAlive())
        {
            Node.Destroy();
            return;
        }
        Instance = this;
        network = Node.Get<MultiplayerManager>()!;
        network.ConnectionApproval = ApproveConnection;
        network.TransportFailed += HandleLocalDisconnect;
        network.RemovedFromSession += HandleRemoval;
        network.HostSilent += HandleSilentHost;
        network.SeatsChanged += HandleSeats;
        Lifecycle.Changed += OnPhaseChanged;
    }

    protected override void OnPause(bool paused)
    {
        if (!paused) StartRoutine(CheckConnection());
    }

    protected override void OnDestroy()
    {
        if (Instance == this) Instance = null;
        lifetime.Cancel();
        lifetime.Dispose();
    }

    // A frame later, when the game has heard what came while it was minimised: the race may have begun before the connection went.
    IEnumerator CheckConnection()
    {
        yield return null;
        if (Session != null && !network.IsListening) HandleLocalDisconnect();
    }

    async Task<MultiplayerOperationResult> Enter(MultiplayerPhase phase, Func<Task> enter)
    {
        IsBusy = true;
        try
        {
            Lifecycle.TryTransition(MultiplayerPhase.InitializingServices);
            await SignIn();
            Lifecycle.TryTransition(phase);
            await enter();
            Lifecycle.TryTransition(MultiplayerPhase.Lobby);
            return MultiplayerOperationResult.Ok;
        }
        catch (Exception exception)
        {
            return HandleFailure(exception, creating: Lifecycle.Phase == MultiplayerPhase.CreatingSession);
        }
        finally
        {
            Finish();
        }
    }

    /// <summary>The player's account is their sign-in. The game keeps it by itself, so there is only the wait for it.</summary>
    async Task SignIn()
    {
        if (Backend == null || OnlineStatus.State == OnlineState.Offline) throw new RoomException(MultiplayerFailure.NetworkUnavailable);
        await WaitUntil(() => Backend is { IsSignedIn: true }, OperationTimeout);
        network.SetConnectionData($"{NetworkProtocolVersion}:{Backend.OnlineOwnerId}");
    }

    async Task SpawnRaceStateAsync()
    {
        await WaitUntil(() => network.IsListening, OperationTimeout);
        if (MultiplayerRaceController.Instance is not { IsSpawned: true }) MultiplayerRaceController.Create().Spawn(network);
    }

    void Finish()
    {
        IsBusy = false;
        StateChanged.Raise();
    }

    void OnPhaseChanged(MultiplayerPhase previous, MultiplayerPhase next) => StateChanged.Raise();

    void HandleSeats(int taken)
    {
        if (Session == null || Session.PlayerCount == taken) return;
        Session.PlayerCount = taken;
        PlayersChanged.Raise();
    }
}
