/*
 * Gives a debug console a text readout of the running job and a few ways to meddle with its cargo.
 * The meddling calls report to NoteTouched, which latches debugTouched; Capture stores that flag
 * in the result, and SettleCareerAttempt marks such an attempt unpaid. Describe joins the lines
 * that Readout collects, and Readout adds cargo, box and strap lines only for what the session
 * really carries.
 */
namespace Vantor.Story;

// For the makers' tools. An attempt that they have meddled with pays nothing.
public sealed partial class PartsRunDirector
{
    /// <summary>
    /// Course is null between sessions, and the name then falls back to parts_run.
    /// </summary>
    public string ConsoleName => Course?.JobKind == WorkshopJobKind.RoadsideRecovery ? "flatbed_run" : "parts_run";

    string TouchedNote => debugTouched ? ", debug-touched" : "";

    public bool DebugKick(Vector3 bedVelocity) => NoteTouched(Cargo?.DebugKick(bedVelocity) == true);

    public bool DebugBreakStrap(int index) => NoteTouched(Flatbed?.DebugBreak(index) == true);

    /// <summary>
    /// Only switching wear off marks the attempt. Switching it on again passes false, which leaves
    /// an earlier mark standing. The return value tells whether there is a flatbed, not whether the
    /// setting changed.
    /// </summary>
    public bool DebugStrapWear(bool on)
    {
        if (Flatbed == null) return false;
        Flatbed.WearEnabled = on;
        NoteTouched(!on);
        return true;
    }

    public string Describe() => SessionActive
        ? string.Join("\n  ", Readout())
        : "Workshop job is not active. 'parts_run' or 'flatbed_run' starts one.";

    static IEnumerable<string> BoxReadout(CargoRig parts)
    {
        yield return $"boxes kept {parts.Retained}/{parts.Count}, hardest hit {parts.HardestHit:F2} m/s";
        for (int i = 0; i < parts.Count; i++)
        {
            parts.TryBoxState(i, out Vector3 center, out float speed, out float tilt);
            string state = parts.BoxOut(i) ? "OUT" : $"health {parts.Health(i) * 100f:F0}%";
            yield return $"box {i}: pos {center:F2} speed {speed:F2} m/s tilt {tilt:F0} deg, {state}";
        }
    }

    static IEnumerable<string> StrapReadout(FlatbedPayload flatbed)
    {
        yield return $"support {flatbed.Support01 * 100f:F0}%, straps {flatbed.IntactCount}/{flatbed.StrapCount}, "
            + $"wear {(flatbed.WearEnabled ? "on" : "off")}";
        for (int i = 0; i < flatbed.StrapCount; i++)
        {
            StrapState strap = flatbed.StrapStateAt(i);
            yield return $"strap {flatbed.StrapLabel(i)}: {(strap.Broken ? "BROKEN" : "intact")} ext {strap.Extension * 100f:F1} cm, "
                + $"tension {strap.Tension:F0} N / rating {flatbed.StrapRating(i):F0} N, health {strap.Health * 100f:F0}%, "
                + $"overload {strap.OverloadSeconds:F2}s";
        }
    }

    /// <summary>
    /// Passes its argument through so that callers can return it directly. The or-assignment can
    /// set the flag but not clear it, so a failed kick after a successful one changes nothing.
    /// </summary>
    bool NoteTouched(bool touched)
    {
        debugTouched |= touched;
        return touched;
    }

    /// <summary>
    /// Reads Course and road without a null check, so it may run only in an active session, which
    /// Describe tests first.
    /// </summary>
    List<string> Readout()
    {
        List<string> lines =
        [
            $"[PartsRun] {Course.CourseId} ({Course.JobKind}) attempt {AttemptVersion} ({AttemptStart}, session {StartMode}, "
                + $"retries {Retries}{TouchedNote}), phase {Phase}, reversed={road.DriveReversed}, remaining {RemainingMetres:F0} m, "
                + $"legs {OutboundLegMetres:F0}/{ReturnLegMetres:F0} m, outbound {OutboundSeconds:F1}s, loaded {ReturnSeconds:F1}s, "
                + $"impacts {feed?.Impacts ?? 0}",
        ];
        // The feed is fetched from the cargo's own node, so a feed that exists also means a cargo
        // that CargoReadout can read.
        if (feed != null) lines.AddRange(CargoReadout());
        if (Parts != null) lines.AddRange(BoxReadout(Parts));
        if (Flatbed is { Loaded: true }) lines.AddRange(StrapReadout(Flatbed));
        if (HasResult) lines.Add($"last result: {(LastResult.Delivered ? "DELIVERED" : "LOST")} {LastResult.Count} ({LastResult.Origin})");
        return lines;
    }

    IEnumerable<string> CargoReadout()
    {
        string loss = Cargo.Lost ? $" ({Cargo.LossReason}, body {Cargo.LostIndex})" : "";
        yield return $"cargo {(Cargo.Loaded ? "loaded" : "empty")}, running={Cargo.Running}, feed {feed.Mode}, lost={Cargo.Lost}{loss}, "
            + $"risk {Cargo.RiskCue ?? "-"}";
        CargoLoadSampler load = Cargo.Sampler;
        yield return $"load raw {load.LastRawLocal:F1} mapped {load.LastMappedLocal:F2} m/s2, drift blend {load.DriftBlend:F2}, "
            + $"peak raw lateral {feed.PeakRawLateral:F1}, peak mapped {feed.PeakMapped:F2}";
    }
}
