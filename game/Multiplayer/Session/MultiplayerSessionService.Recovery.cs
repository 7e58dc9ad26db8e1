using System.Text;

namespace Vantor.Multiplayer;

// The edges of a session: who may connect, what a lost connection leads to, how long anything may take, and what the player is told.
public sealed partial class MultiplayerSessionService
{
    const string Refusal = "INCOMPATIBLE_VERSION";
    const int ReconnectAttempts = 3;

    static readonly TimeSpan OperationTimeout = TimeSpan.FromSeconds(20), ReconnectAttemptTimeout = TimeSpan.FromSeconds(8);

    /// <summary>A server that is gone lets go of the seat by itself, and nobody should have to wait for it.</summary>
    static readonly TimeSpan LeaveTimeout = TimeSpan.FromSeconds(3);

    static bool RaceUnderway => OnlineRaceRecord.IsActive && OnlineRaceRecord.Released;

    /// <summary>Tries to get this device back into its session.</summary>
    public async Task<bool> TryReconnectAsync()
    {
        if (Session == null || IsBusy) return false;
        MultiplayerPhase lostIn = Lifecycle.Phase;
        if (lostIn is MultiplayerPhase.Offline or MultiplayerPhase.Disconnecting) return false;
        if (!Lifecycle.TryTransition(MultiplayerPhase.Reconnecting)) return false;
        IsBusy = true;
        leftWhileLost = false;
        try
        {
            for (int attempt = 0; !leftWhileLost; attempt++)
            {
                try
                {
                    // Without a connection a call would fail at once, and all attempts would be over in a moment.
                    Backend.RequestReconnect("a session was lost");
                    await WaitUntil(() => Backend is { IsSignedIn: true } || leftWhileLost, ReconnectAttemptTimeout);
                    if (leftWhileLost) break;
                    Session = await WithTimeout(ReconnectOnce(Session), ReconnectAttemptTimeout);
                    Lifecycle.TryTransition(lostIn == MultiplayerPhase.Racing ? MultiplayerPhase.Racing : MultiplayerPhase.Lobby);
                    return true;
                }
                catch (Exception exception) when (attempt == ReconnectAttempts - 1 && !leftWhileLost && !lifetime.IsCancellationRequested)
                {
                    HandleFailure(exception, creating: false);
                    return false;
                }
                catch (Exception exception) when (!lifetime.IsCancellationRequested)
                {
                    // A network that is going or coming fails in many ways, and each deserves another try.
                    Log.Info($"[Multiplayer] The session could not be entered again yet: {exception.Message}");
                    await Task.Delay(TimeSpan.FromSeconds(attempt + 1), lifetime.Token);
                }
            }
            return false;
        }
        catch (Exception) when (lifetime.IsCancellationRequested)
        {
            return false;
        }
        finally
        {
            Finish();
            if (leftWhileLost) await LeaveAsync();
        }
    }

    /// <summary>Why a connecting player is refused; empty lets them in.</summary>
    string ApproveConnection(byte[] payload, ulong client)
    {
        bool speaksOurVersion = Encoding.UTF8.GetString(payload).StartsWith($"{NetworkProtocolVersion}:", StringComparison.Ordinal);
        return speaksOurVersion && network.RemoteClientIds.Count + 1 < MaxPlayers ? "" : Refusal;
    }

    /// <summary>A race that runs is decided from what its record holds; all else is worth another try.</summary>
    async void HandleLocalDisconnect()
    {
        if (Session == null || IsBusy || Lifecycle.Phase is MultiplayerPhase.Offline or MultiplayerPhase.Disconnecting) return;
        if (RaceUnderway) OnlineRaceRecord.MarkConnectionLost();
        else await TryReconnectAsync();
    }

    static void HandleSilentHost()
    {
        if (RaceUnderway) OnlineRaceRecord.MarkConnectionLost();
    }

    async void HandleRemoval()
    {
        if (Session == null || IsBusy) return;
        if (RaceUnderway)
        {
            OnlineRaceRecord.MarkConnectionLost();
            return;
        }
        await LeaveAsync();
        Failed.Raise(MultiplayerFailure.HostUnavailable, "That lobby has closed.");
    }

    async Task<MultiplayerSession> ReconnectOnce(MultiplayerSession lost)
    {
        MultiplayerSession session = await RoomClient.Reconnect(lost);
        if (Session != lost)
        {
            // The answer came after its wait had ended, and the session is given up or was entered by a later try.
            if (Session?.Id != lost.Id) await RoomClient.Leave(session);
            throw new TimeoutException();
        }
        await network.Connect(session);
        await WaitUntil(() => network.IsListening, OperationTimeout);
        return session;
    }

    static async Task<MultiplayerSession> JoinSessionWithStaleMembershipRecoveryAsync(string code)
    {
        try
        {
            return await RoomClient.Join(code);
        }
        catch (RoomException exception) when (exception.AlreadyMember)
        {
            if (!await RoomClient.LeaveStale(code)) throw;
        }
        return await RoomClient.Join(code);
    }

    MultiplayerOperationResult HandleFailure(Exception exception, bool creating)
    {
        if (exception is not (RoomException or TimeoutException or MultiplayerVersionException)) Log.Exception(exception, ToString());
        MultiplayerFailure failure = exception switch
        {
            TimeoutException => MultiplayerFailure.Timeout,
            MultiplayerVersionException => MultiplayerFailure.IncompatibleVersion,
            RoomException { Failure: not MultiplayerFailure.None } known => known.Failure,
            _ => creating ? MultiplayerFailure.ServiceFailure : MultiplayerFailure.HostUnavailable,
        };
        string message = failure switch
        {
            MultiplayerFailure.Timeout => "The connection timed out. Please try again.",
            MultiplayerFailure.IncompatibleVersion => "The other player is using a different game version.",
            MultiplayerFailure.SessionFull => "That session is already full.",
            MultiplayerFailure.SessionNotFound => "That session code is invalid or has expired.",
            MultiplayerFailure.RelayFailure => "Could not establish a secure Relay connection.",
            MultiplayerFailure.NetworkUnavailable => "No network connection is available.",
            MultiplayerFailure.ServiceFailure => "Could not create the session. Please try again.",
            _ => "Could not reach the host. Please try again.",
        };
        Session = null;
        network.Shutdown();
        OnlineRaceRecord.Clear();
        Lifecycle.TryTransition(MultiplayerPhase.Error);
        Failed.Raise(failure, message);
        Lifecycle.Reset();
        return MultiplayerOperationResult.Fail(failure, message);
    }

    async Task WaitUntil(Func<bool> holds, TimeSpan limit)
    {
        for (var patience = new Patience(limit); !holds(); await Task.Yield())
        {
            if (patience.IsOver || lifetime.IsCancellationRequested) throw new TimeoutException();
        }
    }

    async Task WithTimeout(Task operation, TimeSpan limit)
    {
        if (!await Patience.Outlasts(operation, limit, lifetime.Token)) throw new TimeoutException();
        await operation;
    }

    async Task<T> WithTimeout<T>(Task<T> operation, TimeSpan limit)
    {
        await WithTimeout((Task)operation, limit);
        return operation.Result;
    }

    async Task<MultiplayerSession> WithSessionTimeout(Task<MultiplayerSession> operation)
    {
        try
        {
            return await WithTimeout(operation, OperationTimeout);
        }
        catch (TimeoutException) when (!operation.IsCompleted)
        {
            LeaveLateSessionAsync(operation);
            throw;
        }
    }

    /// <summary>A seat that came after its wait had ended would hold the room for nobody.</summary>
    static async void LeaveLateSessionAsync(Task<MultiplayerSession> late)
    {
        try
        {
            await RoomClient.Leave(await late);
        }
        catch (RoomException)
        {
            // There is no seat to give up, or the server will give it up by itself.
        }
    }
}
