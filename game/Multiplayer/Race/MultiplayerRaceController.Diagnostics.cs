/*
 * Logs the state of the link every five seconds while development diagnostics are on, from the
 * clock, the rival's predictor and a count of sent snapshots.
 */
using static System.FormattableString;

namespace Vantor.Multiplayer;

public sealed partial class MultiplayerRaceController
{
    const float DiagnosticsInterval = 5f;

    int snapshotsSent;
    float nextDiagnosticsAt;

    /// <summary>The state of the link in one line, with rates over the seconds given.</summary>
    public string DescribeLink(float seconds)
    {
        RemoteCarPredictor? rival = RemoteProxy?.Predictor;
        (int accepted, int lost) = (rival?.Accepted ?? 0, rival?.Lost ?? 0);
        // Without any snapshots the division would give NaN. With 97 accepted and 3 lost it gives
        // 3 percent.
        float loss = accepted + lost < 1 ? 0f : lost * 100f / (lost + accepted);
        return Invariant($"[Multiplayer] phase={Phase} host={IsHost} synced={Clock.IsSynced} ")
            + Invariant($"rtt={Clock.Rtt * 1000:F0}ms jitter={Clock.Jitter * 1000:F1}ms offset={Clock.Offset * 1000:F1}ms ")
            + Invariant($"sent/s={snapshotsSent / seconds:F1} recv/s={accepted / seconds:F1} loss={loss:F1}% ")
            + Invariant($"age={(rival?.Age ?? 0f) * 1000:F0}ms correction={rival?.LastCorrection ?? 0f:F2}m ")
            + $"stale={rival?.IsStale ?? false}";
    }

    void EmitDiagnosticsIfDue()
    {
        if (!developmentDiagnostics || Time.UnscaledNow < nextDiagnosticsAt) return;
        nextDiagnosticsAt = Time.UnscaledNow + DiagnosticsInterval;
        Log.Info(DescribeLink(DiagnosticsInterval));
        // The count starts anew after it is logged, because DescribeLink divides it by a single
        // interval; otherwise the rate would keep growing.
        snapshotsSent = 0;
        RemoteProxy?.Predictor.ResetStats();
    }
}
