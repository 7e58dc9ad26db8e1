namespace Vantor.Bakery.Levels;

// Hills over tunnels and valleys under bridges.
public sealed partial class TerrainMesher
{
    const float ColumnLead = 8f;        // within this of a portal or abutment the first column moves out to its side
    const float FacadeFade = 6f;        // a portal's apron fades over this beside the facade
    const float PortalFootCover = 0.4f;
    const float BoreHalfWidth = 4.5f;

    /// <summary>The block at one end of a tunnel; <c>dir</c> is -1 at its start and +1 at its end.</summary>
    public record struct Portal(float face, float back, float dir, float top, float bottom, float xL, float xR)
    {
        public readonly float Extent(int side) => side < 0 ? xL : xR;
    }

    /// <summary>The road that a tunnel or bridge takes up, on one lap, and the part of it that is bore or deck.</summary>
    readonly record struct StructureZone(StructureSpans.Span Span, float Start, float End, float CrestStart, float CrestEnd)
    {
        public bool IsTunnel => Span.kind == StructureKind.Tunnel;
        public float Distance(float along) => MathF.Max(MathF.Max(Start - along, along - End), 0);
    }

    /// <summary>The structure that shapes a row; the portals are set for a tunnel only.</summary>
    readonly record struct RowStructure(StructureZone Zone, float Distance, bool Inside, Portal Entry, Portal Exit, Portal Nearer);

    /// <summary>The tunnels and bridges, each on the lap nearest a distance. Galleries leave the ground alone.</summary>
    IEnumerable<StructureZone> Zones(float near) =>
        StructureSpans.All.Where(span => span.kind != StructureKind.Gallery).Select(span => Zone(span, near));

    StructureZone Zone(StructureSpans.Span span, float near)
    {
        float middle = (span.start + span.end) / 2, shift = Near(middle, near) - middle;
        float portal = built?.portalDepth ?? StructureSpans.PortalDepth;
        return new(span, span.OuterStart(portal) + shift, span.OuterEnd(portal) + shift, span.start + shift, span.end + shift);
    }

    /// <summary>Whether a distance lies in a tunnel or on a bridge, and whether the ground there closes over or under the road.</summary>
    public bool InsideAny(float along, out bool crest)
    {
        foreach (var zone in Zones(along))
        {
            if (along <= zone.Start || along >= zone.End) continue;
            crest = along >= zone.CrestStart - 0.001f && along <= zone.CrestEnd + 0.001f;
            return true;
        }
        crest = false;
        return false;
    }

    RowStructure? NearestStructure(Row row)
    {
        StructureZone? nearest = null;
        foreach (var zone in Zones(row.along))
        {
            if (zone.Distance(row.along) > MathF.Max(look.portalApron, ColumnLead)) continue;
            if (zone.IsTunnel && (built == null || edges == null)) continue;
            if (nearest == null || zone.Distance(row.along) < nearest.Value.Distance(row.along)) nearest = zone;
        }
        if (nearest is not { } chosen) return null;

        float distance = chosen.Distance(row.along);
        bool inside = distance == 0 && row.inside;
        if (!chosen.IsTunnel) return new RowStructure(chosen, distance, inside, default, default, default);

        Portal entry = PortalAt(chosen.Start, -1), exit = PortalAt(chosen.End, 1);
        return new RowStructure(chosen, distance, inside, entry, exit, row.along > (chosen.Start + chosen.End) / 2 ? exit : entry);
    }

    Portal PortalAt(float face, float dir)
    {
        var s = Probe(face);
        Vector3 left = WallTop(-1), right = WallTop(1);
        float crown = (left.Y + right.Y) / 2 + Vector3.Distance(left, right) / 2 * built.archRise;
        float bottom = s.center.Y - MathF.Max(built.portalFoundation, DeepestDropAround(face) + 1.5f);
        float top = crown + built.shellThickness + built.portalTopHeight;
        return new(face, face - built.portalDepth * dir, dir, top, bottom, Extent(-1), Extent(1));

        Vector3 WallTop(int side) => s.Edge(side) + s.Out(side) * edges.GutterRun + Vector3.Up * built.wallHeight;

        // The facade stops short of the innermost forest ribbon.
        float Extent(int side)
        {
            float shell = built.shellThickness + s.Lateral(side, WallTop(side));
            float firstRibbon = s.Width(side) + (s.EdgeOut(side) - s.Width(side)) / Math.Max(geo.Settings.ribbonLayers, 1);
            float limit = MathF.Min(firstRibbon - 0.6f, s.EdgeOut(side) - 0.5f);
            return MathF.Max(MathF.Min(shell + built.portalSideWidth, limit), shell + 1.5f);
        }
    }

    float DeepestDropAround(float along)
    {
        float deepest = 0;
        for (int offset = -8; offset <= 8; offset += 2)
        {
            var s = Probe(along + offset);
            if (s.Kind(-1) == EdgeKind.Rail) deepest = MathF.Max(deepest, edges.SupportHeightOr(s.dropL));
            if (s.Kind(1) == EdgeKind.Rail) deepest = MathF.Max(deepest, edges.SupportHeightOr(s.dropR));
        }
        return deepest;
    }

    float AbutmentX(in Station s, int side) => s.Width(side) + (edges?.openPad ?? 0.5f) + (built?.curbWidth ?? 0.3f) + 0.2f;

    /// <summary>The top of the hill over a tunnel: it rises from both portals and always clears the bore.</summary>
    float Crest(in Portal entry, in Portal exit, float along)
    {
        float cover = MathF.Max(look.hillCover, 0), headwall = MathF.Max(cover / SlopeOf(look.hillHeadwall), 0.1f);
        float fromEntry = entry.top - TuckUnder + cover * Maths.SmoothStep((along - entry.back) / headwall);
        float fromExit = exit.top - TuckUnder + cover * Maths.SmoothStep((exit.back - along) / headwall);
        float overBore = Probe(along).center.Y + built.wallHeight + BoreHalfWidth * built.archRise + built.shellThickness + 1;
        return MathF.Max(MathF.Min(fromEntry, fromExit), overBore);
    }

    static float LateralFade(int side, float x, in Portal portal) => 1 - Maths.SmoothStep((x - portal.Extent(side)) / FacadeFade);

    float ApronWeight(float beforeFace, int side, float x, in Portal portal) =>
        LateralFade(side, x, portal) * (1 - Maths.SmoothStep(beforeFace / MathF.Max(look.portalApron, 0.5f)));

    static float RaisedToPortalFoot(float height, in Portal portal, float weight) =>
        MathF.Max(height, Maths.Lerp(height, portal.bottom + PortalFootCover, weight));

    /// <summary>Changes the height and the class of one column of a row that a structure shapes.</summary>
    (float height, byte cls) ShapeByStructure(in RowStructure near, in Station s, int side, in Profile p, int column, float x, float height)
    {
        if (near.Zone.IsTunnel && near.Inside) return (HillHeight(near, s, side, p, column, x), ClassHill);
        if (near.Zone.IsTunnel) return (RaisedToPortalFoot(height, near.Nearer, ApronWeight(near.Distance, side, x, near.Nearer)), p.cls);

        var bridge = near.Zone.Span;
        float floor = ValleyFloor(bridge, s);
        if (near.Inside) return (River(bridge, s.Plan(side, x), floor), ClassValley);

        float bank = MathF.Min(height, floor + near.Distance * SlopeOf(look.embankment));
        height = River(bridge, s.Plan(side, x), Maths.SmoothStep(floor, bank, near.Distance / 3));
        return (height, bank < p.seatY - 0.5f ? ClassValley : p.cls);
    }

    float HillHeight(in RowStructure near, in Station s, int side, in Profile p, int column, float x)
    {
        float crest = Crest(near.Entry, near.Exit, s.along);
        if (column == 0) return crest;

        var portal = near.Nearer;
        float hill = Maths.SmoothStep(crest, ProfileHeight(p, x), (x - portal.Extent(side)) / MathF.Max(look.hillSideFalloff, 1));
        float behindFace = Maths.SmoothStep(MathF.Abs(s.along - portal.face) / MathF.Max(built.portalDepth, 0.1f));
        if (behindFace >= 1) return hill;

        float atFace = ProfileHeight(SideProfile(At(portal.face), side), x);
        return Maths.Lerp(RaisedToPortalFoot(atFace, portal, LateralFade(side, x, portal)), hill, behindFace);
    }

    static float ValleyFloor(in StructureSpans.Span bridge, in Station s) => s.center.Y - MathF.Max(bridge.depth, 0.5f) + 0.5f;
}
