/*
 * Plan empties the shared lists, then runs hand placements, authored lines, rules and wires in
 * that order, since each step reads the sites or lines left by those before. Every object passes
 * through Resolve, which tests the road, poses the object with Stand and then tests neighbours and
 * buildings. For a rule, Candidates proposes places and Settle tries their fallbacks. Refused
 * sites stay in the list with their reason, so whoever reads it must check valid before using a
 * site's kind or position.
 */
using Site = Vantor.Bakery.Levels.PlacementSites.Site;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Decides where the roadside objects of a level stand: first those that its author placed, then those of the placement
/// style's rules in their order, so that an earlier row wins a contested place. Wires are strung last.
/// </summary>
public sealed partial class SitePlanner
{
    /// <summary>A place that an object is wanted at.</summary>
    /// <param name="Kind">The kind's id.</param>
    /// <param name="Pose">Its foot and the way it faces, when they do not follow from the road.</param>
    /// <param name="OnGround">The foot of that pose stands on open ground.</param>
    readonly record struct Candidate(
        string Kind, float Along, int Side, float SetBack = 0, (Vector3 Foot, Vector3 Facing)? Pose = null, bool OnGround = false);

    readonly LevelLayout layout;
    readonly LevelGeometry g;
    readonly RoadSurfaceContext ctx;
    readonly LevelData data;
    readonly LevelGround ground;
    readonly PlacementStyle style;
    /// <summary>
    /// The published list itself, not a copy: a site added here at once takes up room for the next
    /// one and is what the meshers see.
    /// </summary>
    readonly List<Site> sites = PlacementSites.All;

    SitePlanner(LevelLayout level, LevelGround levelGround)
    {
        (layout, ground) = (level, levelGround);
        g = level.Geometry;
        ctx = level.Context;
        data = level.Data;
        style = level.Data.placementStyle;
    }

    /// <summary>Refills <see cref="PlacementSites"/>. The span planners must be filled already.</summary>
    public static void Plan(LevelLayout layout, LevelGround ground)
    {
        // Comes before the test for a style, so a level without one ends up with no sites instead
        // of those of an earlier plan.
        PlacementSites.Clear();
        var data = layout.Data;
        if (data.placementStyle?.catalog is not { } catalog) return;

        (PlacementSites.Style, PlacementSites.Catalog) = (data.placementStyle, catalog);
        (PlacementSites.Road, PlacementSites.RoadContext, PlacementSites.Lap) = (layout.Geometry, layout.Context, layout.Lap);
        PlacementSites.KindHash = [.. catalog.kinds.Select(PlacementMesher.KindHash)];

        var planner = new SitePlanner(layout, ground);
        foreach (var (record, placement) in data.placements.Index()) planner.PlaceByHand(placement, record);
        planner.AddAuthoredLines();
        foreach (var rule in planner.style.rules) planner.Follow(rule);
        planner.StringWires();
    }

    void PlaceByHand(in LevelPlacement placement, int record)
    {
        var foot = placement.position;
        // An object fixed in the world takes the station of the nearest road sample, and side 0;
        // its foot and facing ignore the road.
        var candidate = placement.fixedInWorld
            ? new Candidate(placement.kind, ctx.along[g.NearestSample(foot.XZ)], 0, Pose: (foot, Vector3.Forward))
            : new Candidate(placement.kind, layout.Along(placement.node, placement.offset), placement.side < 0 ? -1 : 1, placement.setBack);
        // The default rule is all zeros: no set-back of its own and no distance to its category,
        // so the placement's or the kind's set-back holds.
        var site = Resolve(candidate, default, unrefusable: placement.pinned || placement.fixedInWorld);
        // Lift and turn come after the tests, so they have no say in whether the site is refused.
        site.position.Y += placement.lift;
        site.rotation = Turn.AboutUp(placement.turn) * site.rotation;
        sites.Add(site with { record = record, id = placement.id });
    }

    void Follow(PlacementRule rule)
    {
        if (rule.source == PlacementSource.Line)
        {
            DressLines(rule);
            return;
        }

        // Marks where this rule's sites begin, so that its line of poles can be gathered
        // afterwards.
        int first = sites.Count, turn = 0;
        foreach (var candidate in Candidates(rule))
        {
            string kind = rule.inTurn?.Length > 0 ? rule.inTurn[turn % rule.inTurn.Length] : candidate.Kind;
            var site = Settle(candidate with { Kind = kind }, rule);
            // A refused place does not use up a turn: with kinds A and B and the second of three
            // places refused, A stands at the first and B at the third.
            if (site.valid) turn++;
            sites.Add(site);
        }
        if (rule is not { source: PlacementSource.Grid or PlacementSource.Rail, wireSet: >= 0 }) return;
        bool closed = g.Loop && rule.source == PlacementSource.Grid;
        // Refused stations are left out, so a wire may bridge the gap if the wire set's longest
        // span allows it.
        lines.Add(new PoleLine(rule.wireSet, [.. Enumerable.Range(first, sites.Count - first).Where(i => sites[i].valid)], closed));
    }

    /// <summary>The first of a candidate's fallbacks that is not refused; else the candidate itself, with the reason.</summary>
    Site Settle(Candidate wanted, PlacementRule rule)
    {
        // Evaluated lazily: a fallback is resolved only after those before it failed. If none is
        // valid, the wanted place is resolved once more for its reason.
        var attempts = Fallbacks(wanted, rule).Select(candidate => Resolve(candidate, rule));
        var site = attempts.FirstOrDefault(attempt => attempt.valid);
        return site.valid ? site : attempts.First();
    }

    static IEnumerable<Candidate> Fallbacks(Candidate wanted, PlacementRule rule)
    {
        // For a station at 100 with step 3 and two tries the order is 100, 97, 103, 94, 106. With
        // flip, the other side follows in the same order.
        yield return wanted;
        if (wanted.Pose != null) yield break;

        foreach (int side in rule.flip ? [wanted.Side, -wanted.Side] : new[] { wanted.Side })
        {
            if (side != wanted.Side) yield return wanted with { Side = side };
            for (int tries = 1; tries <= rule.slideTries; tries++)
            {
                yield return wanted with { Side = side, Along = wanted.Along - tries * rule.slideStep };
                yield return wanted with { Side = side, Along = wanted.Along + tries * rule.slideStep };
            }
        }
    }

    Site Resolve(Candidate candidate, in PlacementRule rule, bool unrefusable = false)
    {
        // A slide may leave the lap: -3 on a loop of 1000 m becomes 997. On an open road it stays
        // -3 and RefusalByRoad turns it down.
        if (g.Loop) candidate = candidate with { Along = Maths.Repeat(candidate.Along, ctx.total) };
        var site = new Site { along = candidate.Along, side = candidate.Side, kind = style.catalog.IndexOf(candidate.Kind), record = -1 };
        // Holds even for an unrefusable site, because a kind of -1 cannot index the catalog.
        if (site.kind < 0) return site with { reason = $"the catalog has no kind \"{candidate.Kind}\"" };

        var kind = KindOf(site);
        site.reason = unrefusable || candidate.Pose != null ? null : RefusalByRoad(kind, site.along, site.side);
        if (site.reason != null) return site;

        // Must come before the next tests, which compare the position that it sets.
        Stand(ref site, kind, candidate, rule);
        site.reason = unrefusable ? null : RefusalByNeighbours(site, kind, rule.minSameCategory) ?? RefusalByBuildings(site, kind);
        site.valid = site.reason == null;
        return site;
    }

    string RefusalByRoad(PlacementKind kind, float along, int side)
    {
        if (along < 0 || along >= ctx.total) return "beyond the end of the road";

        var edge = EdgeAt(along, side);
        // Fronts also show up as entrances, so the beds between their driveways are let through
        // here.
        if (edge == EdgeKind.Entrance && !BesideFront(along, side)) return "in the mouth of a junction";
        if (!kind.Allows((int)edge)) return $"not allowed at an edge of kind {edge}";
        if (kind.clearStructures > 0f && StructureSpans.Covered(side, along, kind.clearStructures)) return "too near a tunnel or a gallery";

        // With clearEnds 2.5 there are 3 steps each way, seven samples from -2.5 to 2.5 and never
        // more than 1 m apart. With 0 only the place itself is sampled, and the Max below prevents
        // a division by zero.
        int steps = Maths.CeilToInt(kind.clearEnds);
        bool edgeHolds = Enumerable.Range(-steps, 2 * steps + 1)
            .All(i => EdgeAt(along + kind.clearEnds * i / Math.Max(steps, 1), side) == edge);
        return edgeHolds ? null : "too near a change of the road's edge";
    }

    string RefusalByNeighbours(in Site site, PlacementKind kind, float minSameCategory)
    {
        foreach (var other in sites)
        {
            if (!other.valid) continue;

            var otherKind = KindOf(other);
            float gap = Vector2.Distance(other.position.XZ, site.position.XZ);
            // Footprints act as radii in plan: 0.3 and 0.5 refuse any gap below 0.8 m, whatever
            // the heights.
            if (gap < kind.footprint + otherKind.footprint) return $"overlaps a {otherKind.id}";
            if (gap < minSameCategory && otherKind.category == kind.category) return $"too near another {kind.category}";
        }
        return null;
    }

    /// <summary>A town's front is one long opening in the road's edge; only its driveways must stay free.</summary>
    static bool BesideFront(float along, int side) => FrontageSpans.All
        .Where(front => front.side == side).SelectMany(GutterPieces).Any(piece => PlacementSites.Owns(along, piece.start, piece.end));

    /// <summary>
    /// Serves both AlongFront, which fills the pieces, and BesideFront, which permits them, so the
    /// two agree on what is free.
    /// </summary>
    static IEnumerable<(float start, float end)> GutterPieces(FrontageSpans.Front front)
    {
        // A lay-by or a forecourt is paved to its back and driven over everywhere.
        if (front.pavedEnd == float.MaxValue) yield break;
        for (int piece = 0; piece < FrontageSpans.GutterPieces(front); piece++)
        {
            FrontageSpans.GutterPiece(front, piece, out float start, out float end);
            yield return (start, end);
        }
    }

    /// <summary>
    /// Needs a site whose kind was found; Resolve returns before calling this for one that was not.
    /// </summary>
    PlacementKind KindOf(in Site site) => style.catalog.kinds[site.kind];

    EdgeMesher.Station StationAt(float along) => EdgeMesher.Station.On(g, ctx, along);

    EdgeKind EdgeAt(float along, int side) => (EdgeKind)StructureSpans.ForcedKind(StationAt(along).Kind(side), side, along);
}
