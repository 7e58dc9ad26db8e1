/*
 * Guards the session's phase, which starts as Offline. TryTransition follows the rules of
 * CanTransitionTo, SyncRacePhase also lets the race phases jump among themselves, and Reset goes
 * straight to Offline without asking. All three end in MoveTo, which stores the phase and then
 * tells the listeners.
 */
namespace Vantor.Multiplayer;

/// <summary>Where this device stands in a two-player session. The numbers travel to the other player.</summary>
public enum MultiplayerPhase : byte
{
    /// <summary>
    /// Order matters: Offline must stay zero to be the starting phase, and IsSessionPhase takes
    /// everything from Lobby to ReturningToLobby as one range.
    /// </summary>
    Offline, InitializingServices, CreatingSession, JoiningSession, Lobby, LoadingRace, WaitingForPlayers, Countdown, Racing, Results,
    ReturningToLobby, Reconnecting, Disconnecting, Error,
}

/// <summary>Holds the phase, and refuses every move that makes no sense.</summary>
public sealed class MultiplayerLifecycle
{
    /// <summary>
    /// Moves to Offline, Disconnecting and Error are missing because CanTransitionTo decides those
    /// before it looks here; an edge to them would have no effect.
    /// </summary>
    static readonly HashSet<int> Allowed =
    [
        Edge(MultiplayerPhase.Offline, MultiplayerPhase.InitializingServices),
        Edge(MultiplayerPhase.InitializingServices, MultiplayerPhase.CreatingSession),
        Edge(MultiplayerPhase.InitializingServices, MultiplayerPhase.JoiningSession),
        Edge(MultiplayerPhase.CreatingSession, MultiplayerPhase.Lobby),
        Edge(MultiplayerPhase.JoiningSession, MultiplayerPhase.Lobby),
        Edge(MultiplayerPhase.Lobby, MultiplayerPhase.LoadingRace),
        Edge(MultiplayerPhase.LoadingRace, MultiplayerPhase.WaitingForPlayers),
        Edge(MultiplayerPhase.WaitingForPlayers, MultiplayerPhase.Countdown),
        Edge(MultiplayerPhase.Countdown, MultiplayerPhase.Racing),
        Edge(MultiplayerPhase.Racing, MultiplayerPhase.Results),
        Edge(MultiplayerPhase.Results, MultiplayerPhase.ReturningToLobby),
        Edge(MultiplayerPhase.ReturningToLobby, MultiplayerPhase.Lobby),
        Edge(MultiplayerPhase.Lobby, MultiplayerPhase.Reconnecting),
        Edge(MultiplayerPhase.LoadingRace, MultiplayerPhase.Reconnecting),
        Edge(MultiplayerPhase.WaitingForPlayers, MultiplayerPhase.Reconnecting),
        Edge(MultiplayerPhase.Countdown, MultiplayerPhase.Reconnecting),
        Edge(MultiplayerPhase.Racing, MultiplayerPhase.Reconnecting),
        Edge(MultiplayerPhase.Results, MultiplayerPhase.Reconnecting),
        Edge(MultiplayerPhase.Reconnecting, MultiplayerPhase.Lobby),
        Edge(MultiplayerPhase.Reconnecting, MultiplayerPhase.WaitingForPlayers),
        Edge(MultiplayerPhase.Reconnecting, MultiplayerPhase.Racing),
    ];

    /// <summary>After every move, with the phase before and the one now.</summary>
    public event Action<MultiplayerPhase, MultiplayerPhase>? Changed;

    public MultiplayerPhase Phase { get; private set; }

    public bool CanTransitionTo(MultiplayerPhase next)
    {
        // Staying put is no move, so a repeated request returns false and raises no event.
        if (next == Phase) return false;
        return next switch
        {
            MultiplayerPhase.Disconnecting or MultiplayerPhase.Error =>
                Phase is not (MultiplayerPhase.Offline or MultiplayerPhase.Disconnecting),
            MultiplayerPhase.Offline => Phase is MultiplayerPhase.Disconnecting or MultiplayerPhase.Error,
            _ => Allowed.Contains(Edge(Phase, next)),
        };
    }

    public bool TryTransition(MultiplayerPhase next)
    {
        if (!CanTransitionTo(next)) return false;
        MoveTo(next);
        return true;
    }

    /// <summary>Follows the race that the host leads, which may also jump from any of its phases to any other.</summary>
    public bool SyncRacePhase(MultiplayerPhase next)
    {
        // Lobby to Racing has no edge but passes, since both lie in the range. Reconnecting to
        // Countdown is refused: it has no edge, and Reconnecting lies outside the range.
        if (next == Phase || !(CanTransitionTo(next) || (IsSessionPhase(Phase) && IsSessionPhase(next)))) return false;
        MoveTo(next);
        return true;
    }

    public void Reset()
    {
        if (Phase != MultiplayerPhase.Offline) MoveTo(MultiplayerPhase.Offline);
    }

    /// <summary>
    /// Packs both phases into one number, the old one in the higher bits: Lobby (4) to LoadingRace
    /// (5) gives 1029. A phase fits in eight bits, so two different moves cannot collide.
    /// </summary>
    static int Edge(MultiplayerPhase from, MultiplayerPhase to) => (int)from << 8 | (int)to;

    static bool IsSessionPhase(MultiplayerPhase phase) => phase is >= MultiplayerPhase.Lobby and <= MultiplayerPhase.ReturningToLobby;

    void MoveTo(MultiplayerPhase next)
    {
        (MultiplayerPhase previous, Phase) = (Phase, next);
        // The phase is already stored here, so a listener that reads Phase sees the new one.
        Changed?.Invoke(previous, next);
    }
}
