/*
 * Reads strip and water lines, both of which get their outline from PointsOf and the index of
 * their kind from Styled. A strip goes into Data.strips even when its line has faults, whereas a
 * water reaches source.Waters only from a line without any.
 */
namespace Vantor.Bakery.Levels;

// The lines of what lies in the ground beside the road: paths and water.
public sealed partial class LevelReader
{
    /// <summary>A list of place:lateral, with commas between them.</summary>
    List<StripPoint> PointsOf(LineWords words, string key)
    {
        List<StripPoint> points = [];
        foreach (string[] parts in (words.Option(key)?.Split(',') ?? []).Select(point => point.Split(':')))
        {
            if (parts is not [var place, var lateral])
            {
                // A malformed point is dropped and the rest are still read, so one pass can report
                // several.
                words.Fault($"\"{string.Join(':', parts)}\" is not a point", "write a place, a colon and the metres from the centre line");
                continue;
            }
            RoadPlace at = PlaceAt(Metres(words, place));
            float metres = words.AsNumber(lateral, "a lateral", 0f, 100f) ?? 0f;
            points.Add(new StripPoint { node = at.Node, offset = at.Offset, lateral = metres });
        }
        if (points.Count < 2 && !words.Faulty) words.Fault($"{key}= needs two points or more", $"write it like: {words.Example}");
        return points;
    }

    void ReadStrip(LineWords words)
    {
        string name = words.Word("the name");
        int? kind = Styled(words, words.Word("the kind"), "strip", Data.stripStyle?.kinds.Select(known => known.name));
        // The kind supplies the width and the fade where the line gives none; without a known kind
        // the default StripKind does.
        StripKind look = kind == null ? default : Data.stripStyle.kinds[kind.Value];
        Data.strips.Add(new GroundStrip
        {
            name = name,
            kind = kind ?? 0,
            side = words.Side(),
            points = PointsOf(words, "via"),
            width = words.Number("width", 0.2f, 30f, look.width),
            fade = words.Number("fade", 0f, 5f, look.fade),
            mouthFlare = words.Number("flare", 0f, 10f, 0f),
            mouthLength = 4f,
            tipFade = words.Number("tip", 0f, 50f, 0f),
            bed = words.Number("bed", 0f, 1f, 0f),
            sink = words.Number("sink", -2f, 2f, 0f),
        });
    }

    void ReadWater(LineWords words)
    {
        string name = words.Word("the name");
        int? kind = Styled(words, words.Word("the kind"), "water", Data.waterStyle?.kinds.Select(known => known.name));
        var water = new LevelSource.Water(name, kind ?? 0, words.Side(), PointsOf(words, "shore"), words.Number("width", 4f, 200f),
            words.Number("below", 0.5f, 40f));
        if (!words.Faulty) source.Waters.Add(water);
    }
}
