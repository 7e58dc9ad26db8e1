/*
 * Finds out how deep the listener is in a covered stretch of road, and turns that into targets for
 * echo, muffling and acoustic space. Rebind gathers tunnels, rock galleries and the profile's own
 * ranges into one list of stretches whenever the road or its number of built tunnels changes.
 * Sample then looks up the road beneath the listener, picks the stretch it is deepest in and sets
 * the targets, which OnFrame glides towards.
 */
using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Audio;

// Where the road is covered, and how deep in such a stretch the listener is.
public sealed partial class AudioAreaTracker
{
    const float GalleryWeightCap = 0.5f, ApproachMetres = 80f, SideMarginMetres = 3f, RangeRoofMetres = 8f;
    const float FarMetres = 30f, FarRecheckMetres = 10f;

    readonly List<Stretch> spans = [];
    [AllowNull] RaceTrack road;
    /// <summary>
    /// The number of built tunnel spans at the last Rebind, or -1 without a road. Sample compares
    /// it with the present number, so tunnels that are built after the road was bound are still
    /// picked up.
    /// </summary>
    int spansSeen = -1, tunnelSpanCount, gallerySpanCount, rangeSpanCount;
    AcousticSpace profileSpace, wantedSpace;
    float? hint;
    /// <summary>
    /// Where the listener was when the road was last found to be too far off; null while it is
    /// near, or when the search found nothing.
    /// </summary>
    Vector3? farAt;
    float depth = float.NegativeInfinity, targetTunnel, targetClose;

    /// <summary>
    /// None falls through to Stone here, but Rebind drops ranges of that kind before they are
    /// converted.
    /// </summary>
    public static AcousticSpace SpaceOf(AmbienceAcousticKind kind) => kind switch
    {
        AmbienceAcousticKind.Panel => AcousticSpace.Panel,
        AmbienceAcousticKind.Gallery => AcousticSpace.Gallery,
        AmbienceAcousticKind.Garage => AcousticSpace.Garage,
        _ => AcousticSpace.Stone,
    };

    void Sample()
    {
        RaceTrack? current = TrackConditionApplier.CurrentTrack.OrNull();
        if (current != road || (road?.BuiltTunnelSpans.Count ?? -1) != spansSeen) Rebind(current);
        // The targets are set to open air before the first early return, so each way out of this
        // method that finds no cover leaves the listener outside.
        depth = float.NegativeInfinity;
        targetTunnel = 0f;
        targetClose = 0f;
        wantedSpace = profileSpace;
        if (spans.Count == 0 || AudioListener.Current is not { } listener) return;
        Vector3 ears = listener.Node.Position;
        if (!FindRoadUnder(ears, out Vector3 centre, out float distance)) return;

        float raw = road!.RawDistance(distance);
        Stretch best = spans[0];
        foreach (Stretch span in spans)
            if (span.DepthAt(raw) > best.DepthAt(raw)) best = span;
        float inside = best.DepthAt(raw);
        // The space is asked for up to 80 m ahead of the entrance, while the echo is still silent,
        // because OnFrame can change rooms only in silence. The echo itself starts at 6 m before
        // it.
        if (inside > -ApproachMetres) wantedSpace = best.Space;
        if (inside <= WeightStartMetres) return;

        road.GetHalfWidthsAtDistance(distance, out float left, out float right);
        float roof = best.Roof > 0f ? best.Roof : road.TunnelInnerCrownAtDistance(raw);
        // Being level with a stretch is not enough: a listener well to the side of the road, or
        // above the roof, as on a hill over the tunnel, counts as outside.
        if ((ears - centre).Flat.Length() > Math.Max(left, right) + SideMarginMetres || ears.Y - centre.Y >= roof) return;
        (depth, targetTunnel, targetClose) = (inside, WeightAt(inside) * best.Cap, CloseAt(inside) * best.Close);
    }

    // Searching the whole road is dear, so a listener far from it is left alone until it has moved.
    bool FindRoadUnder(Vector3 ears, out Vector3 centre, out float distance)
    {
        (centre, distance) = (default, 0f);
        if (!float.IsFinite(ears.Length()) || (farAt is { } far && Vector3.Distance(ears, far) < FarRecheckMetres)) return false;
        bool found = hint is { } near && road.GetNearestSplinePointNear(ears, near, out centre, out _, out _, out distance);
        // The cheap search around the last distance can settle on the wrong part of a road, so a
        // miss or a point over 30 m away is checked against the whole road before it is believed.
        if (!found || (ears - centre).Flat.Length() > FarMetres) found = road.GetNearestSplinePoint(ears, out centre, out _, out distance);
        hint = found ? distance : null;
        farAt = found && (ears - centre).Flat.Length() > FarMetres ? ears : null;
        return found && farAt == null;
    }

    internal void Rebind(RaceTrack? next)
    {
        road = next;
        hint = null;
        farAt = null;
        spansSeen = next?.BuiltTunnelSpans.Count ?? -1;
        AmbienceTunnelKind lining = road?.AmbienceProfile?.tunnelKind ?? AmbienceTunnelKind.Stone;
        profileSpace = lining == AmbienceTunnelKind.Panel ? AcousticSpace.Panel : AcousticSpace.Stone;
        spans.Clear();
        if (road == null) return;

        tunnelSpanCount = AddSpans(lining == AmbienceTunnelKind.None ? [] : road.BuiltTunnelSpans.Select(TunnelOf));
        gallerySpanCount = AddSpans(Galleries());
        rangeSpanCount = AddSpans((road.AmbienceProfile?.acousticRanges ?? [])
            .Where(range => range.kind != AmbienceAcousticKind.None && range.startMetres < range.endMetres && range.weight > 0f)
            .Select(StretchOf));
    }

    /// <summary>
    /// Returns how many were added, for the counts that Describe prints.
    /// </summary>
    int AddSpans(IEnumerable<Stretch> more)
    {
        int before = spans.Count;
        spans.AddRange(more);
        return spans.Count - before;
    }

    /// <summary>
    /// The ends may come in either order. Both are moved outwards by the portal's depth, so that
    /// the portals count as covered too.
    /// </summary>
    Stretch TunnelOf(Vector2 ends) => new(
        Math.Min(ends.X, ends.Y) - road.TunnelPortalDepth, Math.Max(ends.X, ends.Y) + road.TunnelPortalDepth,
        profileSpace, Cap: 1f, Close: 1f, Roof: 0f);

    /// <summary>
    /// Galleries of a metre or less are left out. They echo at half weight at most and do not
    /// muffle, since Close is 0. The added metre keeps Roof above 0, which would mean the tunnel's
    /// crown.
    /// </summary>
    IEnumerable<Stretch> Galleries() =>
        from gallery in road.Node.FindInChildren<RockShedGalleries>()?.Galleries ?? []
        let ends = new Vector2(gallery.startDistance, gallery.endDistance)
        where Math.Abs(ends.Y - ends.X) > 1f
        select new Stretch(Math.Min(ends.X, ends.Y), Math.Max(ends.X, ends.Y), AcousticSpace.Gallery, GalleryWeightCap, 0f,
            Math.Max(gallery.clearance, 0f) + 1f);

    /// <summary>
    /// A gallery range of weight 0.8 is cut to 0.5, while a stone one keeps 0.8 for both echo and
    /// muffling. Only stone and panel muffle.
    /// </summary>
    static Stretch StretchOf(AmbienceAcousticRange range)
    {
        AcousticSpace space = SpaceOf(range.kind);
        float weight = Math.Min(range.weight, space == AcousticSpace.Gallery ? GalleryWeightCap : 1f);
        bool closes = space is AcousticSpace.Stone or AcousticSpace.Panel;
        return new Stretch(range.startMetres, range.endMetres, space, weight, closes ? weight : 0f, RangeRoofMetres);
    }

    /// <summary>In raw metres. Cap and Close are the most that it shuts out and muffles; a roof of 0 is the tunnel's own crown.</summary>
    readonly record struct Stretch(float Start, float End, AcousticSpace Space, float Cap, float Close, float Roof)
    {
        /// <summary>
        /// Metres to the nearer end, negative outside: for a stretch from 100 to 200, raw 130 gives
        /// 30 and raw 90 gives -10.
        /// </summary>
        public float DepthAt(float raw) => Math.Min(raw - Start, End - raw);
    }
}
