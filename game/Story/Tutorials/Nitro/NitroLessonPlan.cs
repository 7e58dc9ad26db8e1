/*
 * Picks the two charging zones and the two boost straights of the nitro lesson from a road's
 * corners. The first Build measures the corners, keeps the bends that turn far enough and passes
 * them on in road order. The second chooses the bend before each boost straight, and ZoneFirstBend
 * extends each zone backwards over earlier bends. If two such bends cannot be found, the layout is
 * the default one, whose Valid is false.
 */
using Vantor.Track;

namespace Vantor.Story;

/// <summary>Lays out the nitro lesson: twice, bends to drift through and a straight to boost on. Metres from the start.</summary>
public static class NitroLessonPlan
{
    public sealed class Settings
    {
        public float bendMinTurn = 25f;    // degrees
        public float bendCoreCurvature = 0.008f;    // per metre
        public float firstStraightMin = 150f, lastStraightMin = 90f;
        public int zoneMinBends = 2, zoneMaxBends = 4;
        public float zoneMinDriftMeters = 140f;
        public float checkpointLead = 40f, firstCheckpointMin = 5f;
    }

    public readonly record struct Bend(float Entry, float Exit);

    /// <param name="Checkpoint">Where another try at the zone begins.</param>
    public readonly record struct Zone(float Checkpoint, float Start, float End);

    /// <summary>
    /// Each boost starts where its zone ends and runs to the entry of the next bend, or to the
    /// finish if there is none.
    /// </summary>
    public readonly record struct Layout(
        bool Valid, Zone Charge1, float Boost1Start, float Boost1End, Zone Charge2, float Boost2Start, float Boost2End);

    public static Layout Build(RaceTrack road, IReadOnlyList<CornerAnalyzer.CornerInfo> corners, Settings settings)
    {
        if (road == null || corners == null || settings == null) return default;
        var measure = new DrivingTutorialLessonPlan.Settings { cornerCoreCurvature = settings.bendCoreCurvature };
        List<Bend> bends = [];
        foreach (var corner in corners)
        {
            bool measured = DrivingTutorialLessonPlan.MeasureCorner(road, corner, measure, out float entry, out float exit, out float turn);
            // Bends wholly before the start or beyond the finish are dropped; one that straddles
            // either line is kept.
            if (measured && turn >= settings.bendMinTurn && exit > 0f && entry < road.RaceLength) bends.Add(new(entry, exit));
        }
        return Build([.. bends.OrderBy(bend => bend.Entry)], road.RaceLength, settings);
    }

    /// <summary>
    /// The bends must be sorted by entry. The first zone ends at the bend before the longest
    /// straight of at least 150 m, the last bend not considered; straights of 160, 220 and 220 give
    /// the third, as a tie goes to the later one. The second zone ends at the last bend with at
    /// least 90 m after it.
    /// </summary>
    public static Layout Build(IReadOnlyList<Bend> bends, float raceLength, Settings settings)
    {
        int first = -1;
        for (int i = 0; i < bends.Count - 1; i++)
            if (StraightAfter(i) >= (first < 0 ? settings.firstStraightMin : StraightAfter(first))) first = i;
        int last = bends.Count - 1;
        while (last > first && StraightAfter(last) < settings.lastStraightMin) last--;
        // The search for the second straight stops at the first one, and meeting it there means
        // that the road has room for only one.
        if (first < 0 || last == first) return default;

        // The second zone may not reach back over the first straight, nor its checkpoint into the
        // first zone.
        Zone charge1 = ZoneUpTo(first, 0, settings.firstCheckpointMin), charge2 = ZoneUpTo(last, first + 1, charge1.End);
        return new(true, charge1, charge1.End, NextEntry(first), charge2, charge2.End, NextEntry(last));

        float NextEntry(int bend) => bend + 1 < bends.Count ? bends[bend + 1].Entry : raceLength;
        float StraightAfter(int bend) => NextEntry(bend) - bends[bend].Exit;

        Zone ZoneUpTo(int bend, int earliestBend, float earliestCheckpoint)
        {
            float start = bends[ZoneFirstBend(bends, bend, earliestBend, settings)].Entry;
            // The lead is cut short where it would go too far back: a first zone starting at 30
            // gets its checkpoint at 5, not at -10.
            return new(Math.Max(earliestCheckpoint, start - settings.checkpointLead), start, bends[bend].Exit);
        }
    }

    /// <summary>Grows a zone backwards from its last bend until there is enough of it to fill a shot.</summary>
    public static int ZoneFirstBend(IReadOnlyList<Bend> bends, int last, int earliest, Settings settings)
    {
        // Adds up the bends alone, without the road between them. Going back over bends of 60, 50
        // and 70 m gives 60, 110, then 180, which passes 140, so the zone has three bends. It
        // stops at four bends or at earliest, even if it is still short.
        float length = 0f;
        for (int count = 1; last > earliest && count < settings.zoneMaxBends; count++, last--)
        {
            length += bends[last].Exit - bends[last].Entry;
            if (count >= settings.zoneMinBends && length >= settings.zoneMinDriftMeters) break;
        }
        return last;
    }

    public static string Describe(Layout layout) => !layout.Valid
        ? "no layout"
        : $"charge1 {Describe(layout.Charge1)}, boost1 {layout.Boost1Start:0}-{layout.Boost1End:0}, "
            + $"charge2 {Describe(layout.Charge2)}, boost2 {layout.Boost2Start:0}-{layout.Boost2End:0}";

    static string Describe(Zone zone) => $"{zone.Start:0}-{zone.End:0} (retry {zone.Checkpoint:0})";
}
