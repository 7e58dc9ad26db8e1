namespace Vantor.Bakery.Levels;

// Masonry: retaining walls above the road, the support below it, and the gutter at a wall's foot.
public sealed partial class EdgeMesher
{
    const float LeastWall = 0.01f;
    const float FootSink = 0.2f, HeelDepth = 0.4f;
    const float HeightMarker = -1f;     // in uv1.y: uv1.x is the share of the wall's height
    const float ToneNoise = 6.2f, MossNoise = 0.35f, NoisePeriod = 16f;     // cycles in a period of so many metres

    /// <summary>One cross-section of a retaining wall: its leaning face from foot to top, and its flat cap.</summary>
    public readonly record struct WallRow(Vector3 foot, Vector3 top, Vector3 cap, Vector3 normal, float height)
    {
        public float faceLength => Vector3.Distance(foot, top);

        /// <summary>The buried heel of the wall, under the outer edge of its cap.</summary>
        public Vector3 back => cap + Vector3.Down * (height + HeelDepth);
    }

    /// <summary>One upright edge of a quad of masonry.</summary>
    readonly record struct FaceEdge(Vector3 Low, Vector3 High, Vector3 Normal, float Along);

    void BuildWalls(int side)
    {
        foreach (var span in spans.All(EdgeSpans.Cat.Wall, side))
        {
            foreach (var (from, to) in Pieces(span))
            {
                WallRow a = WallAt(span, side, from), b = WallAt(span, side, to);
                if (a.height < LeastWall && b.height < LeastWall) continue;

                var sub = WallSub(At(from).WallStyle(side));
                var tangent = (b.foot - a.foot).Normalized();
                Face(sub, new(a.foot, a.top, a.normal, from), new(b.foot, b.top, b.normal, to), tangent, lowShare: 0);
                Face(sub, new(a.top, a.cap, Vector3.Up, from), new(b.top, b.cap, Vector3.Up, to), tangent, lowShare: 1);
            }
            Ivy(span, side);
            Skin(span, side);
            Damage(span, side);
        }
    }

    WallRow WallAt(in EdgeSpans.Span span, int side, float along)
    {
        var s = At(along);
        var outward = s.Out(side);
        float weight = spans.Weight(span, along);
        float height = weight * MathF.Max(style.WallHeightOr(s.Wall(side)), StructureSpans.MinWall(side, along));
        var foot = s.Edge(side) + outward * (weight * style.wallFootSetback);
        var top = foot + (outward * style.wallBatter + Vector3.Up) * height;
        var normal = height > LeastWall ? (Vector3.Up * style.wallBatter - outward).Normalized() : -outward;

        // Where a wall begins, the asphalt's lip still falls away under its foot and would leave a slot to see through.
        return new WallRow(foot + Vector3.Down * (FootSink * (1 - weight)), top, top + outward * style.wallCap, normal, height);
    }

    Sub WallSub(int wallStyle) => wallStyle is >= 1 and <= 3 && style.WallStyle(wallStyle) != null ? Sub.Wall + wallStyle : Sub.Wall;

    /// <param name="lowShare">How far up the wall its low edge lies: 0 for a face, 1 for a cap.</param>
    void Face(Sub sub, FaceEdge a, FaceEdge b, Vector3 tangent, float lowShare)
    {
        // The noise repeats in whole units, so they are taken off to keep the coordinates small.
        var shift = Vector4.Round(NoiseAt((a.Along + b.Along) / 2, (a.Low.Y + b.High.Y) / 2), MidpointRounding.ToNegativeInfinity);
        int aLow = WallVert(a, a.Low, lowShare), bLow = WallVert(b, b.Low, lowShare);
        Quad(sub, aLow, bLow, WallVert(a, a.High, 1), WallVert(b, b.High, 1), a.Normal + b.Normal);

        int WallVert(FaceEdge edge, Vector3 point, float heightShare)
        {
            float handedness = Maths.Sign(Vector3.Dot(Vector3.Cross(edge.Normal, tangent), edge.High - edge.Low));
            var uv = new Vector2(edge.Along, Vector3.Distance(edge.Low, point)) * style.uvTiling;
            var noise = NoiseAt(edge.Along, point.Y) - shift;
            return Vert(point, edge.Normal, uv, new(heightShare, HeightMarker), new(tangent, handedness), noise);
        }
    }

    static Vector4 NoiseAt(float along, float y) =>
        new Vector4(along * ToneNoise, y * ToneNoise, along * MossNoise, y * MossNoise) / NoisePeriod;

    void BuildSupport(int side)
    {
        foreach (var span in spans.All(EdgeSpans.Cat.Support, side))
        {
            foreach (var (from, to) in Pieces(span))
            {
                FaceEdge a = SupportRow(span, side, from), b = SupportRow(span, side, to);
                if (a.High.Y - a.Low.Y < LeastWall && b.High.Y - b.Low.Y < LeastWall) continue;
                Face(Sub.Support, a, b, (b.High - a.High).Normalized(), lowShare: 0);
            }
        }
    }

    FaceEdge SupportRow(in EdgeSpans.Span span, int side, float along)
    {
        var s = At(along);
        var outward = s.Out(side);
        float height = spans.Weight(span, along) * style.SupportHeightOr(s.Drop(side));
        var top = s.Edge(side) + outward * (spans.Pad(side, along) + (road?.lipRun ?? 0.16f));
        var bottom = top + (Vector3.Down + outward * style.supportBatter) * height;
        return new FaceEdge(bottom, top, (outward + Vector3.Up * style.supportBatter).Normalized(), along);
    }

    void BuildGutters(int side)
    {
        if (style?.drainage == null) return;
        foreach (var span in spans.All(EdgeSpans.Cat.Gutter, side))
        {
            int previous = -1;
            foreach (float along in SpanCuts(span))
            {
                var s = At(along);
                int row = GutterSweep.AddRow(style, spans.Weight(span, along), s.Apron(side), s.Edge(side), s.Out(side), along, builder);
                if (previous >= 0) GutterSweep.Link(previous, row, builder, (int)Sub.Gutter);
                previous = row;
            }
        }
    }
}
