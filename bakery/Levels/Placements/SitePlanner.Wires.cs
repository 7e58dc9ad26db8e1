/*
 * Keeps the lines of poles and hangs things on them. AddAuthoredLines and Follow fill the list of
 * lines, DressLines adds objects at the poles of those known so far, and StringWires runs last and
 * passes each neighbouring pair to Connect. A wire becomes a span only if it clears both the
 * asphalt and the buildings. A line rule therefore dresses only lines made by the author or by
 * earlier rules.
 */
namespace Vantor.Bakery.Levels;

// Lines of poles: what hangs on them and between them.
public sealed partial class SitePlanner
{
    const int ClearanceSteps = 12;
    const float AsphaltSearch = 8f;

    /// <summary>Sites that wires run along, in order; a closed line runs on from its last pole to its first.</summary>
    sealed record PoleLine(int WireSet, List<int> Poles, bool Closed);

    /// <summary>
    /// Poles are indices into the list of sites, which only grows during planning, so they stay
    /// right.
    /// </summary>
    readonly List<PoleLine> lines = [];
    /// <summary>
    /// Scratch list for Clearance, emptied before each search.
    /// </summary>
    readonly List<int> nearby = [];

    void AddAuthoredLines()
    {
        foreach (var line in data.lines)
        {
            // An id that matches no valid site gives -1 and is dropped, so the poles on either
            // side of it become neighbours.
            var poles = (line.placements ?? []).Select(id => sites.FindIndex(site => site.valid && site.id == id));
            lines.Add(new PoleLine(line.tierSet, [.. poles.Where(pole => pole >= 0)], Closed: false));
        }
    }

    /// <summary>Hangs the rule's kinds, in turn, on every nth pole, or on the two ends of each line.</summary>
    void DressLines(PlacementRule rule)
    {
        foreach (var line in lines.Where(line => rule.wireSet < 0 || line.WireSet == rule.wireSet))
        {
            // Copies the poles, so that adding sites below does not disturb the loop. Poles away
            // from a front go before the counting, so every nth means every nth of those left.
            var poles = line.Poles.ConvertAll(pole => sites[pole]).FindAll(pole => !rule.frontsOnly || BesideFront(pole.along, pole.side));
            // With everyNth 3, seven poles are dressed at 0, 3 and 6; with 0 only the first and
            // last, and a single pole once.
            var dressed = poles.Where((_, i) => rule.everyNth > 0 ? i % rule.everyNth == 0 : i == 0 || i == poles.Count - 1);
            foreach (var (turn, pole) in dressed.Index())
            {
                var onPole = new Candidate(turn % 2 == 0 ? rule.kind : AltKind(rule), pole.along, pole.side);
                var pose = (pole.position, pole.rotation * KindOf(pole).forward);
                // It shares the pole's foot, where the overlap test could refuse it, hence
                // unrefusable.
                sites.Add(Resolve(onPole with { Pose = pose }, rule, unrefusable: true));
            }
        }
    }

    void StringWires()
    {
        foreach (var line in lines.Where(line => line.WireSet >= 0 && line.WireSet < style.wireSets.Length))
        {
            // Five closed poles give five spans, the last from 4 to 0. Two would get the same span
            // twice, so they count as open.
            int spans = line.Closed && line.Poles.Count > 2 ? line.Poles.Count : line.Poles.Count - 1;
            for (int i = 0; i < spans; i++) Connect(line.Poles[i], line.Poles[(i + 1) % line.Poles.Count], style.wireSets[line.WireSet]);
        }
    }

    void Connect(int from, int to, in WireSet set)
    {
        PlacementSites.Site first = sites[from], second = sites[to];
        if (Vector3.Distance(first.position, second.position) > set.maxSpan) return;

        foreach (var wire in set.wires ?? [])
        {
            if (!KindOf(first).Attach(wire.fromSlot, out var a) || !KindOf(second).Attach(wire.toSlot, out var b)) continue;

            var span = new PlacementSites.Span { along = first.along, a = first.Point(a), b = second.Point(b), tier = wire.tier };
            span.clearance = Clearance(span);
            if (span.clearance < PlacementSites.LaneClearance || RunsThroughBuilding(span)) continue;
            PlacementSites.Spans.Add(span with { from = from, to = to });
        }
    }

    /// <summary>The least height of a wire above any asphalt that it crosses.</summary>
    float Clearance(in PlacementSites.Span span)
    {
        float sag = Vector3.Distance(span.a, span.b) * style.wireTiers.ElementAtOrDefault(span.tier).sagPerMetre;
        float least = float.PositiveInfinity;
        // Looks at the 11 points between the ends, not at the ends themselves.
        for (int step = 1; step < ClearanceSteps; step++)
        {
            var point = WireMesher.Point(span.a, span.b, sag, step / (float)ClearanceSteps);
            nearby.Clear();
            g.SamplesNear(point.XZ, AsphaltSearch, nearby);
            foreach (int i in nearby)
            {
                ref readonly var road = ref g.Sample(i);
                int side = Vector2.Dot(point.XZ - road.Plan, road.right.XZ) < 0 ? -1 : 1;
                if (Vector2.Distance(point.XZ, road.Plan) <= road.Width(side)) least = MathF.Min(least, point.Y - road.position.Y);
            }
        }
        return least;
    }
}
