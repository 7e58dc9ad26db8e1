namespace Vantor.Bakery.Levels;

/// <summary>Where rails, walls, gutters and the like begin and end along one stretch of road. Each mesher keeps its own.</summary>
public sealed partial class EdgeSpans
{
    public const int Cats = 6;

    const int NoKind = -1;
    const float Tolerance = 0.0001f;

    public enum Cat { Rail, Support, Pad, Wall, Gutter, Cutting }

    public struct Span
    {
        public float start, end;

        /// <summary>An open end runs on, out of the stretch, a tunnel or a bridge, and neither fades nor gets an end piece.</summary>
        public bool openStart, openEnd;

        /// <summary>The edge kinds beyond the ends; -1 at the ends of the stretch.</summary>
        public int before, after;
    }

    readonly List<Span>[] spans = [.. Enumerable.Range(0, 2 * Cats).Select(_ => new List<Span>(8))];
    EdgeStyle style;

    public static bool IsRail(int kind) => (EdgeKind)kind is EdgeKind.Rail or EdgeKind.RailOnly or EdgeKind.Bridge;

    public static bool HardEnd(int kind) => (EdgeKind)kind is EdgeKind.Tunnel or EdgeKind.Bridge;

    public static bool IsCutting(int kind) => (EdgeKind)kind is EdgeKind.Wall or EdgeKind.Cut;

    public static bool OpensRail(int kind) => (EdgeKind)kind is EdgeKind.Open or EdgeKind.Fence or EdgeKind.Entrance;

    public static bool In(Cat c, int kind) => c switch
    {
        Cat.Rail => IsRail(kind),
        Cat.Support => (EdgeKind)kind is EdgeKind.Rail,
        Cat.Pad => (EdgeKind)kind is EdgeKind.RailOnly or EdgeKind.Fence or EdgeKind.Bridge,
        Cat.Wall => (EdgeKind)kind is EdgeKind.Wall,
        Cat.Gutter => IsCutting(kind) || (EdgeKind)kind is EdgeKind.Tunnel,
        _ => IsCutting(kind),
    };

    /// <summary>The distance to the nearer closed end.</summary>
    public static float EndDistance(in Span s, float a) => MathF.Min(FromStart(s, a), ToEnd(s, a));

    /// <summary>The edge kind beyond the nearer closed end.</summary>
    public static int NearEndKind(in Span s, float a) => FromStart(s, a) <= ToEnd(s, a) ? s.before : s.after;

    public static float NearEnd(in Span s, float a) => FromStart(s, a) <= ToEnd(s, a) ? s.start : s.end;

    /// <summary>Finds the spans of n stations whose kinds hold up to the next. Without a context there are no corner rails.</summary>
    public void Build(int n, float[] along, int[] kindL, int[] kindR, RoadSurfaceContext ctx, EdgeStyle edgeStyle)
    {
        style = edgeStyle;
        foreach (List<Span> list in spans) list.Clear();
        if (n < 2 || style == null) return;

        foreach (int side in Sides.Both)
        {
            for (Cat c = 0; (int)c < Cats; c++) AddRuns(Of(c, side), c, n, along, side < 0 ? kindL : kindR);
            if (ctx != null && Of(Cat.Cutting, side).Count > 0) AddCornerRails(side, along[0], along[n - 1], ctx);
        }
    }

    public List<Span> Of(Cat c, int side) => spans[(int)c + Sides.Index(side) * Cats];

    public IReadOnlyList<Span> All(Cat c, int side) => Of(c, side);

    public bool Find(Cat c, int side, float a, out Span span)
    {
        foreach (Span candidate in Of(c, side))
        {
            span = candidate;
            if (a >= span.start - Tolerance && a <= span.end + Tolerance) return true;
        }
        span = default;
        return false;
    }

    /// <summary>How fully something is there: it fades in after a closed start and out before a closed end.</summary>
    public float Weight(Cat c, int side, float a) => Find(c, side, a, out Span span) ? Weight(span, a) : 0f;

    public float Weight(in Span s, float a) => Maths.SmoothStep(EndDistance(s, a) / MathF.Max(style.transition, 0.01f));

    /// <summary>Metres of flat asphalt beyond the road's edge, before its lip.</summary>
    public float Pad(int side, float a, float apron = 0f)
    {
        if (style == null) return 0f;
        float forRail = MathF.Max(style.railPad * Weight(Cat.Support, side, a), style.openPad * Weight(Cat.Pad, side, a));
        return MathF.Max(forRail, style.gutterSetback * (1f - Math.Clamp(apron, 0f, 1f)) * Weight(Cat.Gutter, side, a));
    }

    /// <summary>The share of the asphalt's lip that remains where a rail's footing or a gutter takes over.</summary>
    public float Lip(int side, float a)
    {
        if (style == null) return 1f;
        float taken = MathF.Max(Weight(Cat.Support, side, a), Weight(Cat.Gutter, side, a));
        return 1f - MathF.Max(taken, FrontageSpans.GutterWeight(side, a, style.transition));
    }

    static float FromStart(in Span s, float a) => s.openStart ? float.MaxValue : a - s.start;

    static float ToEnd(in Span s, float a) => s.openEnd ? float.MaxValue : s.end - a;

    static void AddRuns(List<Span> into, Cat c, int n, float[] along, int[] kinds)
    {
        for (int first = 0; first < n - 1; first++)
        {
            if (!In(c, kinds[first])) continue;
            int end = first + 1;
            while (end < n - 1 && In(c, kinds[end])) end++;

            int before = first == 0 ? NoKind : kinds[first - 1], after = end == n - 1 ? NoKind : kinds[end];
            into.Add(new Span
            {
                start = along[first],
                end = along[end],
                openStart = before == NoKind || HardEnd(before) || kinds[first] == (int)EdgeKind.Bridge,
                openEnd = after == NoKind || HardEnd(after) || kinds[end - 1] == (int)EdgeKind.Bridge,
                before = before,
                after = after,
            });
            first = end;
        }
    }
}
