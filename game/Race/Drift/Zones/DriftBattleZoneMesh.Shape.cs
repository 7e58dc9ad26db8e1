/*
 * Builds the geometry of the painted zones: a flat box on the road for each, and a band of glow
 * that starts at its edge and fades out half a metre beyond it. AddZone appends both to the shared
 * vertex and index lists and records the range they take, which later recolouring depends on.
 * WriteMesh then uploads the lists in one go. The glow is a grid of lines along and across the
 * road, from which the cells within the box are left out.
 */
using System.Runtime.InteropServices;
using Vantor.Track;
using static Vantor.Engine.VertexChannel;
using static Vantor.Engine.VertexFormat;

namespace Vantor.Race;

// Each zone is a filled box, and a ring of glow around it that fades to both sides of its edge.
public sealed partial class DriftBattleZoneMesh
{
    const float Lift = 0.03f, RowStep = 1f;
    const int Inside = -1;

    static readonly Color32 Fill = new(133, 4, 79, 166), Magenta = new(255, 8, 152, 255);
    /// <summary>
    /// Metres outwards from the edge, by ring. GlowValues holds the alpha for the same index, so
    /// the two arrays must stay equally long.
    /// </summary>
    static readonly float[] GlowOffsets = [0f, 0.25f, 0.5f];
    static readonly byte[] GlowValues = [36, 18, 0];

    /// <summary>
    /// Has to follow the fields of Vertex in order and size, since the vertices are uploaded as raw
    /// memory.
    /// </summary>
    static readonly VertexLayout Layout = new(
        new(Position, Float, 3), new(VertexChannel.Color, UNorm8, 4), new(Uv0, Float, 3), new(Uv1, Float, 4));

    [StructLayout(LayoutKind.Sequential, Pack = 4)]
    struct Vertex
    {
        public Vector3 Position;
        public Color32 Color;

        /// <summary>Not zero in the glow.</summary>
        public Vector3 Glow;

        /// <summary>Metres from the box's first corner, then its length and width.</summary>
        public Vector4 Box;
    }

    /// <param name="Ring">0 on the box's edge, 2 where the glow ends, or <see cref="Inside"/>.</param>
    readonly record struct Line(float At, int Ring);

    /// <summary>
    /// Kept after the upload, because Paint takes the unlit colours from here.
    /// </summary>
    readonly List<Vertex> vertices = [];
    readonly List<int> indices = [];

    void Clear()
    {
        vertices.Clear();
        indices.Clear();
    }

    void WriteMesh()
    {
        mesh.Clear();
        if (vertices.Count == 0) return;
        mesh.SetVertices<Vertex>(Layout, CollectionsMarshal.AsSpan(vertices));
        mesh.SetIndices(CollectionsMarshal.AsSpan(indices));
        mesh.RecalculateBounds();
    }

    void AddZone(RaceTrack road, DriftBattleZoneLayout layout, int index)
    {
        DriftBattleZoneLayout.Zone zone = layout[index];
        (float lo, float hi) = (layout.PaintedBounds(index).Lo, layout.PaintedBounds(index).Hi);
        // Rounding up keeps rows at most 1 m apart, so the box follows the road's bends: a zone of
        // 7.5 m gets 8 steps of about 0.94 m.
        int first = vertices.Count, rows = Math.Max(1, Maths.CeilToInt(zone.Length / RowStep));
        for (int row = 0; row <= rows; row++)
        {
            float along = zone.Length * row / rows;
            foreach (float across in (ReadOnlySpan<float>)[lo, hi])
                AddVertex(road, zone.Start + along, across, Fill, default, new Vector4(along, across - lo, zone.Length, hi - lo));
            // The last four vertices are the previous row's lo and hi, then this row's. The first
            // row has none behind it to join.
            if (row > 0) AddCell(vertices.Count - 4, vertices.Count - 3, vertices.Count - 2, vertices.Count - 1, alongFirst: true);
        }
        // Glow must directly follow the box's vertices, so that First and Count cover both as one
        // range.
        AddGlow(road, RowsOf(zone.Start, zone.End), ColumnsOf(lo, hi));
        (states[index].First, states[index].Count) = (first, vertices.Count - first);
    }

    void AddGlow(RaceTrack road, List<Line> rows, List<Line> columns)
    {
        int first = vertices.Count;
        foreach (Line row in rows)
            foreach (Line column in columns)
                AddVertex(road, row.At, column.At, Magenta with { A = GlowAlpha(row, column) }, new Vector3(1f, 1f, 0.25f), default);

        for (int row = 1; row < rows.Count; row++)
            for (int column = 1; column < columns.Count; column++)
            {
                // A vertex is open when both its lines are Inside. Skipping cells that touch one
                // leaves out the whole box, up to its edge.
                bool IsOpen(int r, int c) => Math.Max(rows[r].Ring, columns[c].Ring) == Inside;
                if (IsOpen(row - 1, column - 1) || IsOpen(row - 1, column) || IsOpen(row, column - 1) || IsOpen(row, column)) continue;
                int a = first + (row - 1) * columns.Count + column - 1, b = a + 1, c = a + columns.Count, d = c + 1;
                // Splits the cell along the diagonal with the larger alpha difference. At an outer
                // corner with alphas 18, 18, 18 and 36, that diagonal runs out from the box's
                // corner, so the fade turns evenly there.
                AddCell(a, b, c, d, Math.Abs(Alpha(a) - Alpha(d)) >= Math.Abs(Alpha(b) - Alpha(c)));
            }
    }

    int Alpha(int vertex) => vertices[vertex].Color.A;

    /// <summary>Two triangles between a row's corners and the next row's, split from the first corner or from the second.</summary>
    void AddCell(int a, int b, int c, int d, bool alongFirst) =>
        indices.AddRange(alongFirst ? (ReadOnlySpan<int>)[a, c, d, a, d, b] : [a, c, b, b, c, d]);

    void AddVertex(RaceTrack road, float distance, float lateral, Color32 colour, Vector3 glow, Vector4 box)
    {
        road.GetPointAtDistance(distance, out Vector3 centre, out _, out Vector3 right);
        Vector3 across = RaceTrack.SurfaceRight(right, road.GetCrossSlopeAtDistance(distance));
        vertices.Add(new Vertex { Position = centre + across * lateral + Vector3.Up * Lift, Color = colour, Glow = glow, Box = box });
    }

    static List<Line> RowsOf(float start, float end)
    {
        // The inset shrinks to half the length on short zones, so Inside rows stay within the box.
        // A zone from 10 to 16 gets rows at 9.5, 9.75 and 10, Inside ones from 11 to 15, then 16,
        // 16.25 and 16.5.
        float inset = MathF.Min(RowStep, (end - start) / 2f), span = end - start - 2f * inset;
        List<Line> rows = [.. Ring(start, -1f).Reverse()];
        int steps = span < 0.01f ? 0 : Math.Max(1, Maths.RoundToInt(span / RowStep));
        for (int step = 0; step <= steps; step++) rows.Add(new Line(start + inset + (steps == 0 ? 0f : span * step / steps), Inside));
        return [.. rows, .. Ring(end, 1f)];
    }

    static List<Line> ColumnsOf(float lo, float hi)
    {
        float inset = MathF.Min(RowStep, (hi - lo) / 2f);
        return [.. Ring(lo, -1f).Reverse(), new Line(lo + inset, Inside), new Line(hi - inset, Inside), .. Ring(hi, 1f)];
    }

    /// <summary>
    /// Runs from the edge outwards, so callers reverse the near side to keep all lines in ascending
    /// order, on which the triangles' winding depends.
    /// </summary>
    static IEnumerable<Line> Ring(float edge, float outwards) => GlowOffsets.Select((offset, ring) => new Line(edge + outwards * offset, ring));

    /// <summary>
    /// The outer of the two rings decides, so corners fade as the sides do: rings 0 and 2 give
    /// alpha 0.
    /// </summary>
    static byte GlowAlpha(Line row, Line column) =>
        Math.Max(row.Ring, column.Ring) is >= 0 and var ring ? GlowValues[ring] : (byte)0;
}
