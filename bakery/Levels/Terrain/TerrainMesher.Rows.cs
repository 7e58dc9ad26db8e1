using Cat = Vantor.Bakery.Levels.EdgeSpans.Cat;

namespace Vantor.Bakery.Levels;

// Where along the road the ground gets a cross-section.
public sealed partial class TerrainMesher
{
    const float RampStep = 0.5f;        // between rows where a wall or a gutter grows
    const float InsideNudge = 0.01f;    // a second row this far inside a structure makes the ground step there
    const float SeamClear = 0.02f;      // extra rows keep this far from stations

    /// <summary>
    /// One cross-section of the ground. <c>sample</c> rows stand at a station, and <c>sampleK</c> counts those that are
    /// the sector's own; it is -1 for the extra rows between them and for the neighbours' rows before and after.
    /// </summary>
    public readonly record struct Row(float along, bool inside, bool crest, bool sample, int sampleK)
    {
        public bool IsNeighbour => sample && sampleK < 0;
    }

    Row NewRow(float along, bool sample = false, int sampleK = -1) => new(along, InsideAny(along, out bool crest), crest, sample, sampleK);

    List<Row> MakeRows(bool withNeighbours)
    {
        List<Row> rows = new(128);
        if (withNeighbours && run.OwnFirst > 0) rows.Add(NewRow(run.Along[run.OwnFirst - 1], sample: true));

        var extras = new Queue<float>(ExtraRows().Where(along => along > run.Start + SeamClear && along < run.End - SeamClear).Order());
        for (int k = run.OwnFirst; k <= run.OwnLast; k++)
        {
            float station = run.Along[k];
            while (extras.Count > 0 && extras.Peek() <= station + SeamClear)
            {
                float extra = extras.Dequeue();
                if (extra < station - SeamClear && extra > rows[^1].along + 0.001f) rows.Add(NewRow(extra));
            }
            rows.Add(NewRow(station, sample: true, k - run.OwnFirst));
        }

        if (withNeighbours && run.OwnLast + 1 < stations.Length) rows.Add(NewRow(run.Along[run.OwnLast + 1], sample: true));
        return rows;
    }

    IEnumerable<float> ExtraRows() =>
        [.. RampRows(-1), .. RampRows(1), .. Zones(SectorMiddle).SelectMany(StructureRows),
            .. PadSpans.All.SelectMany(PadRows), .. BedRows()];

    IEnumerable<float> RampRows(int side)
    {
        float transition = edges?.transition ?? 3f;
        foreach (var span in new[] { Cat.Support, Cat.Wall, Cat.Gutter, Cat.Cutting }.SelectMany(category => spans.All(category, side)))
        {
            for (float step = 0; step <= transition + 0.001f; step += RampStep)
            {
                if (!span.openStart) yield return span.start + step;
                if (!span.openEnd) yield return span.end - step;
            }
        }
    }

    static IEnumerable<float> StructureRows(StructureZone zone)
    {
        List<float> rows = [zone.Start, zone.Start + InsideNudge, zone.End - InsideNudge, zone.End];
        if (zone.IsTunnel) return [.. rows, zone.CrestStart, zone.CrestEnd];
        if (zone.Span.riverBed <= 0) return rows;

        for (float along = MathF.Ceiling(zone.Start) + 0.5f; along < zone.End - 0.5f; along++) rows.Add(along);
        return rows;
    }

    IEnumerable<float> PadRows(PadSpans.Pad pad)
    {
        float middle = (pad.start + pad.end) / 2, shift = Near(middle, SectorMiddle) - middle;
        return [pad.start + shift, pad.end + shift];
    }
}
