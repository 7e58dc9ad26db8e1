/*
 * Runs ConnectionLoop, an endless routine that loads the stored session, establishes one, probes
 * an unreachable server or sleeps. Other code changes the state and sets wakeRequested, and the
 * loop then decides again from its top. ReportReachable and ReportUnreachable record how the
 * server fares, PollDeviceNetwork watches the device, and UpdateOnlineState publishes the result.
 * After a change to anything that DecideOnlineState reads, UpdateOnlineState has to be called, or
 * the published state lags behind.
 */
using Vantor.App;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// Gets a session, probes a server that has gone quiet, and keeps the published state true.
public sealed partial class SupabaseBootstrap
{
    const float DeviceReachabilityPollSeconds = 1;
    const int ProbeTimeoutSeconds = 8;
    const float UntilWoken = float.MaxValue;
    static readonly float[] ProbeBackoffSeconds = [2, 5, 10, 20, 40, 60];

    enum Reachability { Unknown, Reachable, Unreachable }

    Reachability reachability;
    bool wakeRequested, sessionLoadPending = true, hadNetwork = true;
    int probeFailures;
    float nextDeviceReachabilityPoll;

    /// <summary>
    /// Simulated offline counts as having a network, so PollDeviceNetwork does not take it for a
    /// lost one; MayTryServer excludes it separately.
    /// </summary>
    public bool DeviceHasNetwork => SimulateOffline || link.IsLocal || DeviceNetwork.IsAvailable;

    bool MayTryServer => !SimulateOffline && DeviceHasNetwork;
    bool MayConnect => !IsSignedOut && !RequiresAccountRecovery && AccountState != SupabaseAccountState.Deleting && !AwaitingDriverName;

    public void RequestReconnect(string reason)
    {
        if (OnlineStatus.IsOnline) return;
        Think(Net, $"Reconnect requested: {reason}.");
        wakeRequested = true;
    }

    /// <summary>The account is created with the first name.</summary>
    public void NotifyDriverNameChanged()
    {
        if (SessionEstablished || !LocalPlayerProfile.HasDisplayName) return;
        UpdateOnlineState();
        wakeRequested = true;
    }

    IEnumerator ConnectionLoop()
    {
        // Nothing is started before the first frame has been shown.
        UpdateOnlineState();
        yield return null;
        while (true)
        {
            if (link != null) yield return link.Prepare();
            if (sessionLoadPending) yield return LoadSessionRoutine();
            UpdateOnlineState();

            if (MayConnect && !SessionEstablished)
            {
                yield return EstablishSessionRoutine();
                // Both cases need a fresh look at the conditions rather than a delay.
                if (SessionEstablished || !MayConnect) continue;
                // Without a network a timed retry is pointless, so the loop sleeps until
                // PollDeviceNetwork or another caller wakes it.
                yield return WaitOrWake(MayTryServer ? NextBackoff() : UntilWoken);
            }
            else if (MayConnect && MayTryServer && reachability == Reachability.Unreachable)
            {
                yield return ProbeRoutine();
                if (reachability != Reachability.Reachable) yield return WaitOrWake(NextBackoff());
            }
            else yield return WaitOrWake(UntilWoken);
        }
    }

    IEnumerator WaitOrWake(float seconds)
    {
        // Drops a wake left over from the attempt just made. ReportUnreachable sets one, which
        // would otherwise end the backoff at once.
        wakeRequested = false;
        // The sum is a double, so UntilWoken gives a moment that never comes and does not
        // overflow.
        double end = Time.UnscaledNowExact + seconds;
        yield return Wait.Until(() => wakeRequested || Time.UnscaledNowExact >= end);
        wakeRequested = false;
    }

    /// <summary>
    /// Counts the failure while reading the delay: calls in a row give 2, 5, 10, 20, 40 and 60
    /// seconds, then 60 until probeFailures is reset.
    /// </summary>
    float NextBackoff()
    {
        float seconds = ProbeBackoffSeconds[Math.Min(probeFailures++, ProbeBackoffSeconds.Length - 1)];
        Think(Net, $"Server unreachable; next attempt in {seconds:F0}s.");
        return seconds;
    }

    /// <summary>
    /// When the token is due, its renewal serves as the probe too. No callback is needed, as
    /// ConnectionLoop reads reachability afterwards.
    /// </summary>
    IEnumerator ProbeRoutine() => TokenNeedsRenewal ? RefreshSessionRoutine() : Send(new NetRequest
    {
        Channel = Net,
        Label = "connectivity probe",
        Method = "GET",
        Path = "/auth/v1/health",
        Auth = NetAuth.Anon,
        Probe = true,
        TimeoutSeconds = ProbeTimeoutSeconds,
    }, null);

    void PollDeviceNetwork()
    {
        if (Time.UnscaledNow < nextDeviceReachabilityPoll) return;
        nextDeviceReachabilityPoll = Time.UnscaledNow + DeviceReachabilityPollSeconds;
        if (DeviceHasNetwork == hadNetwork) return;
        hadNetwork = !hadNetwork;
        if (!hadNetwork)
        {
            ReportUnreachable("the device lost its network");
            return;
        }
        Think(Net, "The device network came back; checking the server now.");
        // A network does not prove that the server answers, so reachability is left as it is until
        // the woken loop has asked.
        probeFailures = 0;
        UpdateOnlineState();
        wakeRequested = true;
    }

    void UpdateOnlineState()
    {
        bool wasOnline = OnlineStatus.IsOnline;
        OnlineStatus.Set(DecideOnlineState());
        // The sync belongs to the step from not online to online; further calls while online end
        // here.
        if (!OnlineStatus.IsOnline || wasOnline) return;
        RequestSync("came online");
        RecordRivalsForMyself();
    }

    /// <summary>
    /// The order is a priority: a signed-out player without a network gets NoAccount, not Offline.
    /// A server not yet heard from counts as offline if the device has no network, and otherwise as
    /// Connecting.
    /// </summary>
    OnlineState DecideOnlineState()
    {
        if (IsSignedOut || AwaitingDriverName) return OnlineState.NoAccount;
        if (RequiresAccountRecovery) return OnlineState.NeedsRecovery;
        if (SimulateOffline || reachability == Reachability.Unreachable) return OnlineState.Offline;
        if (reachability == Reachability.Unknown && !DeviceHasNetwork) return OnlineState.Offline;
        return SessionEstablished && IsAuthenticated ? OnlineState.Online : OnlineState.Connecting;
    }

    void ReportReachable()
    {
        // Until there is a session an answer is no success: a server that refuses to sign up must not be asked every two seconds.
        if (SessionEstablished) probeFailures = 0;
        if (reachability == Reachability.Reachable) return;
        reachability = Reachability.Reachable;
        UpdateOnlineState();
    }

    void ReportUnreachable(string why)
    {
        // While all is well the loop sleeps without a time limit, and this wake makes it start
        // probing.
        wakeRequested = true;
        if (reachability == Reachability.Unreachable) return;
        reachability = Reachability.Unreachable;
        Warn(Net, $"Server unreachable ({why}). Switching to offline mode.");
        UpdateOnlineState();
    }
}
