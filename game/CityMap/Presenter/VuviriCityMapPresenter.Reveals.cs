/*
 * Plays the reveal of newly opened roads as a queue of groups, one track to a group.
 * BeginPendingReveals collects the unseen regions, and StartNextGroup moves those of one track
 * into groupRegions, measures what is new and sets up camera and light. TickReveal advances the
 * clock, from which progress, banner and pin times are derived. At the end FinishGroup marks the
 * group as seen, clears the state and starts the next group if regions are left.
 */
using Vantor.Cutscenes;
using Vantor.Story;

namespace Vantor.CityMap;

// Newly opened roads trace themselves in, one mountain at a time. They count as seen only once that is over.
public sealed partial class VuviriCityMapPresenter
{
    public const float LockBrightenStart = 0f, LockBreakStart = 0.2f, LockBreakEnd = 0.6f;

    const float BannerHoldTail = 0.55f, GlowFadeSeconds = 0.5f, PinsShare = 0.55f;

    /// <summary>
    /// Seconds from the start of the reveal. Each timeline must keep MoveStart, MoveEnd, TraceEnd
    /// and Length in rising order, as the trace begins at MoveEnd.
    /// </summary>
    static readonly Timeline NewMountain = new(MoveStart: 0.35f, MoveEnd: 1.25f, TraceEnd: 2.55f, Length: 3.5f);
    static readonly Timeline NewStage = new(MoveStart: 0f, MoveEnd: 0.35f, TraceEnd: 1.25f, Length: 1.8f);

    readonly List<string> pendingRegions = [], groupRegions = [];
    (Vector3 Focus, float Size) cameraFrom, cameraTo;
    MapStage? glowStage;
    MapTrack? maskFromTrack;
    Vector3? lockPoint;
    /// <summary>
    /// Takes effect in the next TickReveal, and stays set until FinishGroup has emptied the queue
    /// and ClearReveal resets it.
    /// </summary>
    bool skipAll;

    public static bool RevealPlaying => current is { IsRevealing: true };

    /// <summary>Set while something hides the map or speaks over it: no road traces itself in unseen.</summary>
    public bool RevealHeld { get; set; }

    public bool IsRevealing { get; private set; }
    public bool RevealIsMountain { get; private set; }
    public float RevealSeconds { get; private set; }
    public int RevealSerial { get; private set; }
    public string RevealTitle { get; private set; } = "";
    public float RevealProgress => IsRevealing ? Maths.SmoothRamp(TraceStart, TraceEnd, RevealSeconds) : 0f;

    public float RevealLength => Times.Length;
    public float MoveStart => Times.MoveStart;
    public float MoveEnd => Times.MoveEnd;
    public float TraceStart => MoveEnd;
    public float TraceEnd => Times.TraceEnd;
    public float BannerStart => TraceStart;
    /// <summary>
    /// For a new stage 1.8 - 0.55 = 1.25, just as the trace ends; for a mountain 2.95, after its
    /// trace ends at 2.55.
    /// </summary>
    public float BannerOutStart => RevealLength - BannerHoldTail;
    /// <summary>
    /// For a new stage 0.35 + 0.55 * 0.9, about 0.85 seconds.
    /// </summary>
    public float PinsStart => Maths.Lerp(TraceStart, TraceEnd, PinsShare);

    Timeline Times => RevealIsMountain ? NewMountain : NewStage;

    public static void FinishRevealNow() => current?.SkipReveal();

    /// <summary>Ends this reveal on the next tick, and all that wait behind it.</summary>
    public void SkipReveal() => skipAll = IsRevealing;

    public void ReleaseHeldReveals()
    {
        if (IsBuilt && current == this) BeginPendingReveals();
    }

    /// <summary>Where the new road leaves the known one.</summary>
    public bool TryLockFrom(out Vector3 point)
    {
        point = lockPoint ?? default;
        return lockPoint != null;
    }

    public bool PinInReveal(int pin) => IsRevealing && pin >= MapPins.FirstEvent && StageOf(pin) is { InGroup: true };

    /// <summary>Its road is open, but has not traced itself in yet.</summary>
    public bool PinAwaitsReveal(int pin) => pin >= MapPins.FirstEvent && StageOf(pin) is { Open: true, Shown: false };

    public bool BoundaryIsNew(int index) => index < boundaries.Count && boundaries[index].Owner.InGroup;

    void BeginPendingReveals()
    {
        // A running reveal needs no second start, since FinishGroup goes on with the queue itself.
        if (IsRevealing || MapPinClearBeat.HoldsReveals) return;
        pendingRegions.Clear();
        MapCareerEvents.UnseenOpenRegions(pendingRegions);
        // Regions without a stage on this map are dropped here, which lets StartNextGroup take
        // StageOfRegion as not null.
        pendingRegions.RemoveAll(pending => StageOfRegion(pending) == null);
        if (pendingRegions.Count > 0) StartNextGroup();
    }

    MapStage? StageOfRegion(string id) => StageNamed(MapCareerEvents.RegionTrack(id), MapCareerEvents.RegionStage(id));

    void StartNextGroup()
    {
        MapStage[] waiting = [.. pendingRegions.Select(StageOfRegion)!];
        // The focused mountain goes first if it has anything waiting, which spares a flight away
        // and back.
        MapTrack track = waiting.Any(stage => stage.Track == focused) ? focused : waiting[0].Track;
        groupRegions.AddRange(pendingRegions.Where(pending => StageOfRegion(pending)!.Track == track));
        pendingRegions.RemoveAll(groupRegions.Contains);
        foreach (MapStage stage in waiting) stage.InGroup = stage.Track == track;

        MapStage[] known = Array.FindAll(track.Stages, stage => stage.Shown && !stage.InGroup);
        MapStage first = track.Stages.First(stage => stage.InGroup);
        RevealIsMountain = known.Length == 0;
        RevealTitle = (RevealIsMountain ? track.DisplayName : first.Definition?.AuthoredName ?? first.Bake.displayName).ToUpperInvariant();
        (IsRevealing, RevealSeconds, maskFromTrack) = (true, 0f, focused);
        // Groups can follow each other within one call of FinishGroup, so IsRevealing alone would
        // not show that a new one has begun.
        RevealSerial++;
        DropSelection();
        // InGroup has just been set, so this makes the group's stages shown. MeasureNewSpan needs
        // the Drawn that results.
        RefreshShown();
        foreach (MapStage stage in track.Stages.Where(stage => stage.InGroup)) MeasureNewSpan(stage, known);
        glowStage = track.Stages.Where(stage => stage.NewSpan).MaxBy(stage => stage.Bake.length);
        // Not Focus, which would also set the camera's limits; FinishGroup does that once the move
        // is over.
        BuildRegion(track);
        (cameraFrom, cameraTo) = ((cameraRig.Focus, cameraRig.Size), FitRegion());
        // Comes after the spans are measured, because StageLight reads NewSpan.
        BuildLightMask();
        ApplyVisuals();
        SelectionChanged.Raise();
    }

    // The trace grows out of the part that lies on known road, or from the end that touches it.
    void MeasureNewSpan(MapStage stage, MapStage[] known)
    {
        bool Known(Vector3 point, float within) => known.Any(other => other.Near(point, within));
        Vector3[] line = stage.Line;
        int[] covered = [.. Enumerable.Range(0, line.Length).Where(i => Known(line[i], MapStage.CoverDistance))];
        // With two points or fewer off the known road there is nothing worth tracing. NewSpan
        // stays false and the stage is lit in full at once.
        if (covered.Length > 0 && line.Length - covered.Length <= 2) return;
        stage.NewSpan = stage.Drawn;
        if (covered.Length == 0)
        {
            bool atStart = Known(line[0], MapStage.JunctionDistance), atEnd = Known(line[^1], MapStage.JunctionDistance);
            // The trace starts from the far end only if that end alone touches known road;
            // otherwise it starts at 0.
            stage.SpanFrom = stage.SpanTo = atEnd && !atStart ? 1f : 0f;
            // The first stage of the group that finds a junction places the lock; later ones leave
            // it there.
            if (atStart || atEnd) lockPoint ??= atStart ? line[0] : line[^1];
            return;
        }
        float LengthTo(int last) => Enumerable.Range(0, last).Sum(i => Vector3.Distance(line[i], line[i + 1]));
        // At least 1, so that a line without length does not divide by zero.
        float total = MathF.Max(LengthTo(line.Length - 1), 1f);
        // On a line of 20 points, 12 to 19 covered gives a span from point 12 to the end, with the
        // lock at 12. With 0 to 3 and 17 to 19 covered, lastKnown is 3, the end of the unbroken
        // run from the start, and the lock stands there.
        bool startCovered = covered[0] == 0, endCovered = covered[^1] == line.Length - 1;

        // A stage that closes the loop touches known road at both ends, and has all of its way still to trace.
        int lastKnown = startCovered && endCovered ? covered.Where((point, i) => point == i).Last() : covered[^1];
        (stage.SpanFrom, stage.SpanTo) = (LengthTo(covered[0]) / total, LengthTo(lastKnown) / total);
        if (startCovered || endCovered) lockPoint ??= line[startCovered ? lastKnown : covered[0]];
    }

    void TickReveal(float dt)
    {
        // Holding only stops the clock; a skip still jumps to the end.
        if (RevealHeld || CutsceneRunner.HoldsMapReveal) dt = 0f;
        RevealSeconds = skipAll ? RevealLength : MathF.Min(RevealSeconds + dt, RevealLength);
        var (focus, size) = BlendView(cameraFrom, cameraTo, Maths.SmoothRamp(MoveStart, MoveEnd, RevealSeconds));
        // Whoever skips the rest is still flown there.
        if (!skipAll) cameraRig.SnapFree(focus, size);
        cameraRig.Tick(0f);
        ApplyRegionShading();
        ApplyVisuals();
        if (RevealSeconds >= RevealLength) FinishGroup();
    }

    // The focus moves in step with the zoom, so that the land travels evenly on the screen.
    static (Vector3 Focus, float Size) BlendView((Vector3 Focus, float Size) from, (Vector3 Focus, float Size) to, float share)
    {
        // Zooms by equal ratios: halfway from 100 to 400 the size is 200, not 250.
        float size = from.Size * MathF.Pow(to.Size / from.Size, share);
        bool zooms = MathF.Abs(to.Size / from.Size - 1f) > 1e-3f;
        // In that example the focus is already two thirds of the way: 1/200 lies there between
        // 1/100 and 1/400. With nearly equal sizes the inverse range would shrink to almost
        // nothing, so the plain share is used.
        return (Vector3.Lerp(from.Focus, to.Focus, zooms ? Maths.InverseLerp(1f / from.Size, 1f / to.Size, 1f / size) : share), size);
    }

    void FinishGroup()
    {
        // A skip adds the waiting regions to this group, so they are marked as seen without a
        // reveal of their own.
        if (skipAll)
        {
            groupRegions.AddRange(pendingRegions);
            pendingRegions.Clear();
        }
        // Before ClearReveal, which empties groupRegions, and before RefreshOpenState, which reads
        // the seen state again. With InGroup cleared, that state alone keeps the new roads shown.
        MapCareerEvents.MarkRegionsSeen(groupRegions);
        ClearReveal();
        RefreshOpenState();
        Focus(focused);
        BuildLightMask();
        cameraRig.FlyTo(cameraTo.Focus, cameraTo.Size, MountainFlySeconds);
        ApplyVisuals();
        SelectionChanged.Raise();
        if (pendingRegions.Count > 0) StartNextGroup();
    }

    void ClearReveal()
    {
        IsRevealing = false;
        skipAll = false;
        lockPoint = null;
        glowStage = null;
        maskFromTrack = null;
        groupRegions.Clear();
        foreach (MapStage stage in stages) stage.InGroup = stage.NewSpan = false;
    }

    readonly record struct Timeline(float MoveStart, float MoveEnd, float TraceEnd, float Length);
}
