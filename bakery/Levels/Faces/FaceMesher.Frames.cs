/*
 * Builds the raised parts of a dressed slope: fields of crossing ribs with a beam round them, and
 * the crest beam of a plain sheet. Frame cuts a run of rows into stretches that are high enough;
 * Grid lays uprights, level ribs and crest over each and has the openings between them recorded.
 * The bars all end in Rib, which turns a line of points and normals into quads in the shared
 * builder. Positions are read from rows and cells are stamped with side, so both must belong to
 * the slope in hand.
 */
namespace Vantor.Bakery.Levels;

// Concrete ribs up and along a slope, with a beam round their field.
public sealed partial class FaceMesher
{
    /// <summary>
    /// Step keeps the tops of crossing bars out of one plane, where they would flicker: at a depth
    /// of 0.2, level ribs rise 0.199, uprights 0.2, end beams 0.201 and the crest 0.202.
    /// </summary>
    const float Embed = 0.04f, Step = 0.001f;
    const float MossOffset = 0.5f, MossLedgeUp = 0.25f, MossFrequency = 0.18f, MossThreshold = 0.45f;

    /// <summary>A frame's sizes, with the usual ones where the style gives none.</summary>
    readonly record struct Ribs(int Sub, float Tile, float CellHeight, float Width, float Depth, float Beam, float Floor, bool Moss)
    {
        public static Ribs Of(FaceTreatment t, int sub)
        {
            // Sizes at or below a small threshold count as not given. The beam then falls back to
            // the rib width and the cell height to the cell width, which makes square cells.
            float width = t.ribWidth > 0.01f ? t.ribWidth : 0.3f;
            return new(sub, FaceMesher.Tile(t), t.cellHeight > 0.1f ? t.cellHeight : FaceMesher.Tile(t), width, t.ribDepth > 0.01f ? t.ribDepth : 0.2f,
                t.edgeBeam > 0.01f ? t.edgeBeam : width, t.infill != null ? MathF.Max(t.backingDepth, 0.005f) + SheetOffset : 0f, t.mossAtlas);
        }
    }

    /// <summary>Lays a field of ribs over every stretch of the run that is at least half a cell high.</summary>
    void Frame(FaceTreatment t, int start, int end, List<Cell> cells)
    {
        Ribs ribs = Ribs.Of(t, SubOf(t.ribs));
        float least = ribs.CellHeight / 2f;
        for (int first = start; first <= end; first++)
        {
            if (rows[first].height < least) continue;
            int last = first;
            while (last < end && rows[last + 1].height >= least) last++;
            // A stretch that begins or stops inside the run is cut where the height crosses the
            // limit, not at a row: between heights of 1 and 2, a limit of 1.25 cuts a quarter of
            // the way along.
            float a0 = first > start ? Cross(rows[first - 1], rows[first], least) : rows[first].along;
            float a1 = last < end ? Cross(rows[last], rows[last + 1], least) : rows[last].along;
            // The row beyond each cut is passed too, because FaceAlong interpolates towards it. An
            // end goes without its beam only where the stretch reaches the first or last row of
            // the whole side.
            if (a1 - a0 > ribs.Beam)
                Grid(ribs, a0, a1, Math.Max(first - 1, start), Math.Min(last + 1, end), start > 0 || start < first, last < end || end < rows.Count - 1, cells);
            first = last;
        }
    }

    /// <summary>
    /// Rows of nearly equal height would divide by zero, so the cut falls midway between them.
    /// </summary>
    static float Cross(in CuttingFace.Face a, in CuttingFace.Face b, float height) => Maths.Lerp(a.along, b.along,
        MathF.Abs(b.height - a.height) <= 0.00001f ? 0.5f : (height - a.height) / (b.height - a.height));

    void Grid(in Ribs ribs, float a0, float a1, int r0, int r1, bool end0, bool end1, List<Cell> cells)
    {
        List<float> stops = [];
        void Upright(in Ribs ribs, float at, float width, float depth)
        {
            // AddCells pairs neighbouring stops, so uprights must be laid in ascending order:
            // first end beam, inner ribs, last end beam.
            stops.Add(at);
            CuttingFace.Face face = FaceAlong(at, r0, r1);
            Rib(ribs, [(face.foot, face.Normal), (face.crest, face.Normal)], width, depth);
        }

        if (end0) Upright(ribs, a0 + ribs.Beam / 2f, ribs.Beam, ribs.Depth + Step);
        // Uprights stand at whole multiples of the tile, wherever the stretch begins: with a tile
        // of 2.5 and a0 at 101, the first is at 102.5. One exactly on a0 is kept and one on a1
        // left out, so stretches that meet there do not double it.
        for (float at = MathF.Ceiling(a0 / ribs.Tile) * ribs.Tile; at < a1; at += ribs.Tile)
        {
            // An inner rib closer than 0.4 of a tile to an end beam would leave a sliver of a
            // cell, so it is dropped.
            bool crowded = (end0 && at - a0 < 0.4f * ribs.Tile) || (end1 && a1 - at < 0.4f * ribs.Tile);
            if (!crowded) Upright(ribs, at, ribs.Width, ribs.Depth);
        }
        if (end1) Upright(ribs, a1 - ribs.Beam / 2f, ribs.Beam, ribs.Depth + Step);

        // Rows within a millimetre of either end are left out, as they would only add tiny pieces.
        float[] samples = [a0, .. rows.Skip(r0).Take(r1 - r0 + 1).Select(row => row.along).Where(at => at > a0 + 0.001f && at < a1 - 0.001f), a1];
        bool laid = Level(ribs, samples, r0, r1, ribs.Width / 2f);
        // The height needed grows with k, so the loop ends at the first level that fits nowhere.
        for (int k = 1; laid; k++) laid = Level(ribs, samples, r0, r1, k * ribs.CellHeight);
        Crest(ribs, samples, r0, r1, ribs.Beam, ribs.Depth + 2f * Step);
        if (cells != null) AddCells(ribs, stops, r0, r1, cells);
    }

    /// <summary>One rib along the slope, in as many pieces as the slope is high enough for. False when there is none.</summary>
    bool Level(in Ribs ribs, float[] samples, int r0, int r1, float up)
    {
        // The rib's upper edge must stay below the crest beam: a rib 0.3 wide at 2.5 under a beam
        // of 0.3 needs a slope length of 2.95.
        float need = ribs.Width / 2f + up + ribs.Beam;
        List<(Vector3, Vector3)> line = [];
        bool laid = false;
        CuttingFace.Face before = default;
        foreach (var (index, along) in samples.Index())
        {
            CuttingFace.Face face = FaceAlong(along, r0, r1);
            bool fits = face.SlopeLength >= need;
            // Where the slope becomes long enough or ceases to be, the piece starts or ends at the
            // interpolated place. For lengths of 2 and 4 and a need of 2.95, t is 0.475. The two
            // lengths lie on different sides of the need, so the divisor is not zero.
            if (index > 0 && fits != before.SlopeLength >= need)
            {
                float t = (need - before.SlopeLength) / (face.SlopeLength - before.SlopeLength);
                CuttingFace.Face end = FaceAlong(Maths.Lerp(before.along, face.along, t), r0, r1);
                line.Add((end.AtSlope(up), end.Normal));
            }
            if (fits) line.Add((face.AtSlope(up), face.Normal));
            else Finish(ribs);
            before = face;
        }
        Finish(ribs);
        return laid;

        void Finish(in Ribs ribs)
        {
            // A lone point makes no bar and does not count as laid. The line is cleared so that
            // the next piece is not joined to this one across the gap.
            laid |= line.Count > 1;
            Rib(ribs, line, ribs.Width, MathF.Max(ribs.Depth - Step, 0.02f));
            line.Clear();
        }
    }

    void Crest(in Ribs ribs, IEnumerable<float> samples, int r0, int r1, float width, float depth) => Rib(ribs, [.. samples.Select(along =>
    {
        // The centre line runs half a width below the crest, or along the foot where the slope is
        // shorter than that.
        CuttingFace.Face face = FaceAlong(along, r0, r1);
        return (face.AtSlope(MathF.Max(face.SlopeLength - width / 2f, 0f)), face.Normal);
    })], width, depth);

    void CrestOfSheet(FaceTreatment t, int first, int last)
    {
        Ribs ribs = Ribs.Of(t, SubOf(t.sheet)) with { Floor = SheetOffset, Moss = false };
        Crest(ribs, rows.Skip(first).Take(last - first + 1).Select(row => row.along), first, last, t.edgeBeam, MathF.Max(t.edgeBeam / 2f, 0.05f));
    }

    /// <summary>A bar along a line on the slope: a top and two sides, without ends.</summary>
    void Rib(Ribs ribs, List<(Vector3 Point, Vector3 Normal)> line, float width, float depth)
    {
        float scale = 1f / MathF.Max(ribs.Tile, 0.01f), v = 0f;
        for (int i = 1; i < line.Count; i++)
        {
            var ((pA, nA), (pB, nB)) = (line[i - 1], line[i]);
            float length = Vector3.Distance(pA, pB);
            // Points that coincide give no direction, and dividing by their distance would spoil
            // the vertices.
            if (length < LeastStep) continue;

            Vector3 dir = (pB - pA) / length, sideA = Vector3.Cross(nA, dir).Normalized() * (width / 2f), sideB = Vector3.Cross(nB, dir).Normalized() * (width / 2f);
            Vector3 topA = pA + nA * (depth + ribs.Floor), topB = pB + nB * (depth + ribs.Floor);
            Vector3 footA = pA + nA * (ribs.Floor - Embed), footB = pB + nB * (ribs.Floor - Embed), middle = (pA + pB) * (MossFrequency / 2f);
            bool mossy = ribs.Moss && Noise.Perlin(middle.X + 31.7f, middle.Z + 11.3f) > MossThreshold;
            // The sides of an upright point level and those of a rib along the slope point up and
            // down, so the tilt tells which bars form ledges. Tops take their moss from noise
            // instead.
            bool ledge = ribs.Moss && MathF.Abs(sideA.Y) > MossLedgeUp * width / 2f;
            float v0 = v, u = mossy ? MossOffset : 0f, uSide = ledge ? MossOffset : 0f, uDeep = uSide + scale * (depth + Embed);
            v += scale * length;

            Quad(ribs.Sub, (nA + nB).Normalized(), (topA - sideA, new(u, v0)), (topB - sideB, new(u, v)), (topA + sideA, new(u + scale * width, v0)),
                (topB + sideB, new(u + scale * width, v)));
            foreach (int edge in Sides.Both)
            {
                Vector3 a = sideA * edge, b = sideB * edge;
                Quad(ribs.Sub, a.Normalized(), (footA + a, new(uSide, v0)), (footB + b, new(uSide, v)), (topA + a, new(uDeep, v0)), (topB + b, new(uDeep, v)));
            }
        }
    }

    void AddCells(in Ribs ribs, List<float> stops, int r0, int r1, List<Cell> cells)
    {
        foreach (var (p, q) in stops.Zip(stops.Skip(1)))
        {
            CuttingFace.Face face = FaceAlong((p + q) / 2f, r0, r1);
            float top = face.SlopeLength - ribs.Beam;
            for (int j = 0; j == 0 || j * ribs.CellHeight < top; j++)
            {
                // Cells reach from rib centre to rib centre, the topmost only to the crest beam.
                // With a slope length of 6, cells 2.5 high and ribs and beam of 0.3, they span
                // 0.15 to 2.5, 2.5 to 5 and 5 to 5.7. A remainder lower than two rib widths is
                // dropped.
                float low = j == 0 ? ribs.Width / 2f : j * ribs.CellHeight, high = MathF.Min((j + 1) * ribs.CellHeight, top);
                if (high - low < 2f * ribs.Width) break;
                cells.Add(new Cell(face.AtSlope((low + high) / 2f), face.Normal, face.Up, face.forward, q - p, high - low, (p + q) / 2f, side,
                    face.treatment, style.treatments[face.treatment].infillKind));
            }
        }
    }
}
