/*
 * Lays fences and barricades by copying small models into the mesh of the current run. BuildFences
 * sends a road fence through LayRun to RoadModule, and a side road's fence through LegFence; both
 * end in LayModule, which fits a model between two points, and CopyModel, which appends its
 * vertices and indices. BuildBarricades spaces copies of one model across a side road and calls
 * CopyModel directly. The list of fences is shared by the whole level, so ownership tests decide
 * which run lays what. MixFences feeds the fences that concern a stretch into its hash.
 */
using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

// Fences are copies of small models, module after module, and barricades are rows of one model across a closed side road.
public sealed partial class EdgeMesher
{
    /// <summary>
    /// NoLength is negative because LayModule takes a length below 0 as the sign of an end piece
    /// that must not be stretched.
    /// </summary>
    const float BarricadeSetback = 0.6f, LeastModule = 0.25f, NoLength = -1;

    /// <summary>One run of fence along the road, or along a side road when it names a junction.</summary>
    public record struct FenceSpan(FenceKit kit, int side, float start, float end, float offset, bool beyondStructure, int junction);

    sealed class FencePlan
    {
        public readonly List<FenceSpan> Fences = [];
    }

    /// <summary>All fences of the level being built.</summary>
    public static List<FenceSpan> Fences => LevelScope.State<FencePlan>().Fences;

    void BuildFences(RoadSurfaceContext ctx)
    {
        foreach (FenceSpan fence in Fences)
        {
            if (fence.kit?.module == null) continue;
            if (fence.junction >= 0)
            {
                LegFence(fence);
                continue;
            }
            // The end is reckoned from the start and not on its own, so the fence keeps its length
            // wherever it lies relative to the run; a negative length counts as 0.
            float from = run.Start + ctx.Delta(run.Start, fence.start), to = from + MathF.Max(0, ctx.Delta(fence.start, fence.end));
            // This test only passes over distant fences. Owns then decides module by module, by
            // the module's start, so a fence that crosses from one run into the next is not laid
            // twice.
            if (to >= run.Start - Reach && from <= run.End + Reach) LayRun(fence, from, to, Owns, (model, a, b, length) => RoadModule(fence, model, a, b, length));
        }
    }

    /// <summary>Cuts a run into modules of equal length and lays those whose start is wanted.</summary>
    static void LayRun(in FenceSpan fence, float from, float to, Predicate<float> wanted, Action<Template, float, float, float> lay)
    {
        FenceKit kit = fence.kit;
        float nominal = MathF.Max(kit.moduleLength, LeastModule), head = kit.start == null ? 0 : MathF.Max(kit.startLength, 0), usable = to - from - head;
        // A run with less than half a module of room stays empty, without even its start and end
        // pieces.
        if (usable < nominal / 2) return;

        // With modules of 2 m and 7.4 m of room, 3.7 rounds to 4 modules of 1.85 m. The least
        // count of 1 covers a ratio near a half that rounds to 0.
        int count = Math.Max(1, Maths.RoundToInt(usable / nominal));
        float step = usable / count;
        if (kit.start != null && wanted(from)) lay(kit.start, from, from + head, head);
        for (int i = 0; i < count; i++)
        {
            float at = from + head + step * i;
            // The nominal length goes along with the real end points, so that LayModule can work
            // out the stretch, here 1.85 / 2.
            if (wanted(at)) lay(i % 2 == 1 && kit.alternate != null ? kit.alternate : kit.module, at, at + step, nominal);
        }
        // The last step only gives the end piece its direction; the piece itself is placed at the
        // run's end.
        if (kit.end != null && wanted(to)) lay(kit.end, to - step, to, NoLength);
    }

    void RoadModule(in FenceSpan fence, Template model, float a0, float a1, float length)
    {
        Vector3 toRoad = -At((a0 + a1) / 2).Out(fence.side);
        LayModule(model, FencePoint(fence, a0), FencePoint(fence, a1), toRoad, length, null);
    }

    /// <summary>At the road's edge, or beyond what stands there: on the middle of a wall's cap, or behind the paving.</summary>
    Vector3 FencePoint(in FenceSpan fence, float along)
    {
        var s = At(along);
        Vector3 outward = s.Out(fence.side), edge = s.Edge(fence.side);
        if (!fence.beyondStructure) return edge + outward * fence.offset;
        // A wall that has faded to half or less no longer carries the fence, which then stands on
        // the ground behind paving and lip.
        if (!spans.Find(EdgeSpans.Cat.Wall, fence.side, along, out var wall) || spans.Weight(wall, along) <= 0.5f)
            return edge + outward * (spans.Pad(fence.side, along) + (road?.lipRun ?? 0.16f) + fence.offset);

        Vector3 top = WallAt(wall, fence.side, along).top;
        // The wall leans, so its top is measured outward from the road's edge first: a top 0.3 m
        // out with a cap of 0.2 m puts the fence at 0.4 m, before its own offset. The last term
        // lifts it to the top's height.
        return edge + outward * (Vector3.Dot(outward, top - edge) + style.wallCap / 2 + fence.offset) + Vector3.Up * (top.Y - edge.Y);
    }

    /// <summary>A side road's fence belongs whole to the sector that holds its mouth.</summary>
    void LegFence(FenceSpan fence)
    {
        if (fence.junction >= JunctionSpans.All.Count) return;
        JunctionSpans.Span leg = JunctionSpans.All[fence.junction];
        if (!IsOwnLeg(leg)) return;
        // The fence begins where the mouth's flare ends and stops with the side road. Every module
        // is wanted, because IsOwnLeg has already given the whole leg to this run.
        LayRun(fence, MathF.Max(fence.start, leg.FlareLength), MathF.Min(fence.end, leg.length), _ => true, (model, t0, t1, length) =>
        {
            Vector3 from = JunctionSpans.EdgeOut(leg, fence.side, t0, fence.offset, out _), to = JunctionSpans.EdgeOut(leg, fence.side, t1, fence.offset, out _);
            JunctionSpans.EdgeOut(leg, fence.side, (t0 + t1) / 2, fence.offset, out Vector3 lateral);
            LayModule(model, from, to, lateral * -fence.side, length, null);
        });
    }

    bool IsOwnLeg(in JunctionSpans.Span leg) =>
        leg.kind == JunctionKind.SideRoad && leg.path is { Length: > 1 } && JunctionSpans.Owns(leg, run.Start, run.End);

    /// <summary>Stretches a model from one point to the next, its z towards the road. An end piece keeps its size and ends at the second.</summary>
    void LayModule(Template model, Vector3 from, Vector3 to, Vector3 toRoad, float length, Sub? sub)
    {
        // Measured on the ground plane: a slope shears the model upward instead of tilting it, so
        // posts stay upright.
        float distance = Vector3.Distance(from.Flat, to.Flat);
        if (ModelCache.Of(model) is not { } geo || distance < Hair) return;

        Vector3 forward = (to - from).Flat / distance, aside = Vector3.Cross(forward, Vector3.Up);
        // The model's z must point to the road. Where the computed sideways axis points away, it
        // is flipped, which mirrors the model, and CopyModel has to be told so that the triangles
        // are renumbered to match.
        bool mirrored = Vector3.Dot(toRoad, aside) < 0, stretched = length >= 0;
        if (mirrored) aside = -aside;
        // A 2 m model over 1.85 m gets a scale of 0.925; with a rise of 0.185 m the grade is 0.1,
        // so its far end lands exactly on the second point.
        float scale = stretched ? distance / MathF.Max(length, 0.01f) : 1, grade = stretched ? (to.Y - from.Y) / distance : 0;
        Vector3 origin = stretched ? from : to;
        CopyModel(geo, mirrored, sub,
            v => origin + forward * (scale * v.X) + Vector3.Up * (v.Y + grade * scale * v.X) + aside * v.Z,
            n => forward * n.X + Vector3.Up * n.Y + aside * n.Z);
    }

    void CopyModel(ModelCache.Flat geo, bool mirrored, Sub? sub, Func<Vector3, Vector3> place, Func<Vector3, Vector3> turn)
    {
        int first = builder.VertexCount;
        for (int i = 0; i < geo.vertices.Length; i++)
        {
            int vertex = Vert(place(geo.vertices[i]), turn(geo.normals[i]).Normalized(), geo.uv[i]);
            if (geo.colors != null) builder.Colors[vertex] = geo.colors[i];
        }
        // Pieces and materials are matched by position. Their indices count from the model's own
        // first vertex and are shifted by the number of vertices already in the builder.
        foreach (var (piece, material) in geo.pieces.Zip(geo.materials))
            builder.Indices(sub is { } all ? (int)all : FenceSub(style, material)).AddRange(ModelCache.Renumbered(piece, first, mirrored));
    }

    /// <summary>The submesh that draws a fence model's material.</summary>
    static int FenceSub(EdgeStyle s, Material material)
    {
        string name = material?.Name ?? "";
        if (name.Contains("NetGalv")) return (int)Sub.FenceNetGalv;
        if (name.Contains("RockfallNet")) return (int)Sub.FenceNet;
        // The extra looks have submeshes after the fixed ones, in the order of the table: the
        // third is SubCount + 2. The order of fenceLooks must therefore agree with whoever assigns
        // the materials.
        int look = Array.FindIndex(s.fenceLooks ?? [], look => look.source == material);
        return look >= 0 && material != null && !name.Contains("FenceKit") ? SubCount + look : (int)Sub.Fence;
    }

    void BuildBarricades()
    {
        if (ModelCache.Of(style?.barricadeModel) is not { } geo) return;
        Bounds box = geo.bounds;
        float span = MathF.Max(MathF.Max(box.Size.X, box.Size.Z), 0.5f);
        foreach (JunctionSpans.Span leg in JunctionSpans.All.Where(leg => leg.barricade && IsOwnLeg(leg)))
        {
            JunctionSpans.PathAt(leg, MathF.Max(leg.length - BarricadeSetback, 0), out Vector3 middle, out float heading);
            JunctionSpans.Axes(leg, heading, out _, out Vector3 lateral);
            // Whichever horizontal side of the model is longer ends up across the road: if it is
            // X, x works out as the lateral axis, otherwise z is.
            Vector3 z = box.Size.X > box.Size.Z ? Vector3.Cross(lateral, Vector3.Up) : lateral, x = Vector3.Cross(Vector3.Up, z);
            Vector3 Turned(Vector3 v) => x * v.X + Vector3.Up * v.Y + z * v.Z;

            float gap = MathF.Max(leg.barricadeGap, 0.05f);
            // One gap is added to the width because n models have n - 1 gaps. For a width of 6, a
            // span of 1.5 and a gap of 0.5 this gives 3 models, placed at -2.25, 0 and 2.25, so
            // the outer ones reach the road's edges.
            int count = Math.Max(1, (int)((leg.width + gap) / (span + gap)));
            float spacing = count < 2 ? 0 : (leg.width - span) / (count - 1);
            for (int i = 0; i < count; i++)
            {
                float across = count < 2 ? 0 : spacing * i + span / 2 - leg.width / 2;
                // Taking off the box's centre puts the middle of the model, not its origin, on the
                // spot; its height is left as modelled.
                Vector3 foot = middle + lateral * across - Turned(box.Center.Flat);
                CopyModel(geo, mirrored: false, Sub.Barricade, v => foot + Turned(v), Turned);
            }
        }
    }

    static void MixFences(ref uint h, float start, float end, float lap)
    {
        foreach (FenceSpan fence in Fences.Where(fence => Concerns(fence, start, end, lap)))
        {
            MixU(ref h, KitHash(fence.kit));
            MixF(ref h, fence.start, fence.end, fence.offset, fence.side, fence.junction, fence.beyondStructure ? 1 : 0);
        }
    }

    /// <summary>A side road's fence counts its metres up that road, not along the lap.</summary>
    static bool Concerns(in FenceSpan fence, float start, float end, float lap)
    {
        if (fence.junction >= 0) return fence.junction < JunctionSpans.All.Count && JunctionSpans.Owns(JunctionSpans.All[fence.junction], start, end);
        var (from, to) = Laps.Beside(fence.start, fence.end, start, end, lap);
        // The margin is the same Reach as in BuildFences, so that a fence which can be laid there
        // also counts in the hash.
        return to >= start - Reach && from <= end + Reach;
    }

    static uint KitHash(FenceKit kit)
    {
        if (kit == null) return 0;
        uint h = Text(kit.id ?? "");
        // A missing part still mixes in a 0, so moving a model from one role to another changes
        // the order of what is mixed.
        foreach (Template part in (Template[])[kit.module, kit.alternate, kit.start, kit.end]) MixU(ref h, ModelCache.Of(part)?.Hash ?? 0);
        return h;
    }
}
