/*
 * Builds one tyre's vertices and indices from a cross-section whose points are each turned round
 * the x axis into a ring. Build checks its input, picks the step counts, has BuildTopology make
 * new arrays only if those counts changed, then fills the profile and lets EmitPatch write wall,
 * tread, wall and bore. BuildTopology counts the rings in that same order, so the two must change
 * together. The next Build may refill the same arrays in place, so their contents must be uploaded
 * or copied before it.
 */
namespace Vantor.Car.Look;

public enum TireQuality { Low, Balanced, Garage }

/// <summary>Turns a tyre's cross-section about the x axis. It keeps its arrays, so that another size allocates nothing.</summary>
public sealed partial class TireMeshBuilder
{
    public const int VertexStride = 64, AtlasSlots = 16, TreadTilesPerAtlasRow = 16;

    /// <summary>The share of a strip at each of its edges that only keeps the neighbours from bleeding in.</summary>
    public const float AtlasGuardFraction = 0.12890625f;

    const float SmallestBevelMm = 0.05f, BoreOcclusion = 0.6f;
    const int TreadRings = 3, BoreRings = 2;

    enum Patch { FirstWall, Tread, SecondWall, Bore }

    readonly record struct Steps(int Around, int Wall, int Shoulder, int Bevel)
    {
        public int SideSpans => Wall + Shoulder + Bevel;
    }

    /// <summary>
    /// Indexed by the value of TireQuality, so rows and enum members must keep the same order.
    /// Balanced has 3 + 2 + 1 = 6 spans a side, so 7 + 3 + 7 + 2 = 19 rings of 33 vertices, 627 in
    /// all, which a ushort index holds with ease.
    /// </summary>
    static readonly Steps[] StepsByQuality = [new(24, 2, 1, 1), new(32, 3, 2, 1), new(64, 5, 3, 2)];

    Steps steps;
    Vector2[] circle = [];

    public TireVertex[] Vertices { get; private set; } = [];
    public ushort[] Indices { get; private set; } = [];
    public TireDimensions Dimensions { get; private set; }
    public bool TopologyChanged { get; private set; }
    public int VertexCount => Vertices.Length;
    public int TriangleCount => Indices.Length / 3;

    /// <exception cref="ArgumentException">One of the four is not valid.</exception>
    public void Build(TireSpec spec, TireShape shape, TireAppearance appearance, TireQuality quality)
    {
        if (!spec.TryValidate(out string? error) || !shape.TryValidate(out error) || !appearance.TryValidate(out error))
            throw new ArgumentException(error);
        // The cast turns a negative value into a huge one, so that one comparison covers both
        // ends.
        if ((uint)quality >= StepsByQuality.Length) throw new ArgumentOutOfRangeException(nameof(quality));

        var wanted = StepsByQuality[(int)quality];
        // So thin a bevel would only add rings that almost coincide. Dropping it changes the
        // counts, so a new shape alone can lead to new arrays: Balanced falls from 627 vertices to
        // 561.
        if (shape.InnerBevelMm < SmallestBevelMm) wanted = wanted with { Bevel = 0 };
        // The counts start as all zeros, which no quality has, so the first Build always makes the
        // arrays.
        TopologyChanged = wanted != steps;
        steps = wanted;
        if (TopologyChanged) BuildTopology();
        BuildProfile(spec, shape, appearance);

        int cursor = 0, side = steps.SideSpans;
        EmitPatch(ref cursor, 0, side + 1, Patch.FirstWall, appearance);
        EmitPatch(ref cursor, side, TreadRings, Patch.Tread, appearance);
        EmitPatch(ref cursor, side + 2, side + 1, Patch.SecondWall, appearance);
        EmitPatch(ref cursor, ProfileCount - 1, BoreRings, Patch.Bore, appearance);
    }

    /// <summary>Two triangles for each segment between a ring of vertices and the ring that follows it.</summary>
    internal static void JoinRings(List<ushort> indices, int firstVertex, int rings, int segments)
    {
        for (int i = 0; i < (rings - 1) * segments; i++)
        {
            // The division skips the doubled seam vertex of each ring already passed: with 32
            // segments, i = 32 gives firstVertex + 33, the start of the second ring.
            int a = firstVertex + i + i / segments, b = a + segments + 1;
            foreach (int corner in (ReadOnlySpan<int>)[a, b, a + 1, a + 1, b, b + 1]) indices.Add((ushort)corner);
        }
    }

    /// <summary>Cosines and sines; the last is the first again, so that the seam has no crack.</summary>
    internal static Vector2[] Circle(int segments) => [.. Enumerable.Range(0, segments + 1)
        .Select(i => Math.SinCos(Math.Tau * (i % segments) / segments)).Select(turn => new Vector2((float)turn.Cos, (float)turn.Sin))];

    void BuildTopology()
    {
        var indices = new List<ushort>();
        int vertices = 0;
        foreach (int rings in (int[])[steps.SideSpans + 1, TreadRings, steps.SideSpans + 1, BoreRings])
        {
            JoinRings(indices, vertices, rings, steps.Around);
            vertices += rings * (steps.Around + 1);
        }
        (Vertices, Indices, circle) = (new TireVertex[vertices], [.. indices], Circle(steps.Around));
    }

    void EmitPatch(ref int cursor, int firstPoint, int rings, Patch patch, in TireAppearance look)
    {
        bool isTread = patch == Patch.Tread, isReversed = isTread && look.ReverseTread;
        int slot = isTread ? TireAtlasLayout.TreadSlot(look.Design)
            : patch == Patch.Bore ? TireAtlasLayout.BoreSlot
            : TireAtlasLayout.SidewallSlot(look.Design);
        // Where U falls as the angle grows, the tangent must turn round with it. The second wall's
        // normal faces the other way too, so its handedness in W stays; a reversed tread keeps its
        // normal, so there W flips.
        float direction = isReversed || patch == Patch.SecondWall ? -1 : 1;
        // With 48 repeats, one turn runs through 48 / 16 = 3 widths of the atlas; a negative value
        // runs backwards.
        float tiling = isTread ? direction * Dimensions.EffectiveTreadRepeats / TreadTilesPerAtlasRow : 1;
        for (int ring = 0; ring < rings; ring++)
        {
            // The bore starts at the last point, and the wrap gives it point 0 as its second ring,
            // which closes the section.
            int index = (firstPoint + ring) % ProfileCount;
            Vector2 point = profile[index], normal = patch == Patch.Bore ? Vector2.Down : NormalAt(index);
            float across = Maths.Clamp01(Across(patch, point));
            for (int j = 0; j < circle.Length; j++)
            {
                float around = (float)j / steps.Around, u = patch == Patch.SecondWall ? 1 - around : around;
                Vertices[cursor++] = new TireVertex(Revolve(point, circle[j]), Revolve(normal, circle[j]),
                    new Vector4(0, -direction * circle[j].Y, direction * circle[j].X, isReversed ? 1 : -1), u, across,
                    tiling * (u + look.CircumferenceOffset01), TireAtlasLayout.AtlasV(slot, across),
                    isTread ? 1 : 0, patch == Patch.Bore ? BoreOcclusion : 1);
            }
        }
    }

    float Across(Patch patch, Vector2 point) => patch switch
    {
        Patch.Tread => 0.5f - point.X / Dimensions.TreadWidthMeters,
        Patch.Bore => 0.5f + point.X / Dimensions.InnerTubeLengthMeters,
        _ => (point.Y - Dimensions.OpeningDiameterMeters / 2) / (Dimensions.SidewallRadialHeightMeters - Dimensions.EffectiveCrownMeters),
    };

    internal static Vector3 Revolve(Vector2 section, Vector2 turn) => new(section.X, section.Y * turn.X, section.Y * turn.Y);
}
