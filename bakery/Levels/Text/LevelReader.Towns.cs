/*
 * Reads lay-bys, towns, side roads, marks, channels, jobs and drops into the level's data and
 * source. Words without a key are taken from left to right, so the order of the calls to Word,
 * SidesOf, Side, Range and Place is the order in which a line must be written. Lay-bys and towns
 * share ReadPads and become junctions of the kind Mouth, in the same list as side roads, where
 * CheckStructures finds them. Styled turns the name of a kind into its index in one of the level's
 * styles, and ranges and places are resolved by the road's own methods.
 */
using Vantor.Story;

namespace Vantor.Bakery.Levels;

// The lines of towns and what belongs to them: lay-bys, side roads, marks, channels and the places of jobs.
public sealed partial class LevelReader
{
    /// <summary>A gutter takes the place of the asphalt's lip, so the ground behind it is lowered by about as much.</summary>
    const float BehindGutter = -0.11f;

    /// <summary>
    /// A word that is none of the three yields null and falls through to both sides, so callers get
    /// a usable array even then.
    /// </summary>
    static int[] SidesOf(LineWords words) => words.AsChoice(words.Word("the side"), "the side", "L", "R", "LR") switch
    {
        0 => [Sides.Left],
        1 => [Sides.Right],
        _ => [Sides.Left, Sides.Right],
    };

    /// <summary>The place of a word among the names in one of the level's styles.</summary>
    static int? Styled(LineWords words, string word, string style, IEnumerable<string> names)
    {
        // A null word passes without a fault, which lets a lay-by go without a profile. Null
        // names, by contrast, mean that the style itself is missing.
        if (word == null) return null;
        if (names != null) return words.AsChoice(word, "the kind", [.. names]);
        words.Fault($"the level has no {style} style", $"add {style}=Pass to its style line");
        return null;
    }

    void ReadLayby(LineWords words) => ReadPads(words, words.Option("profile"));

    /// <summary>
    /// A town falls back to the "street" profile, a lay-by to none.
    /// </summary>
    void ReadTown(LineWords words) => ReadPads(words, words.Option("profile") ?? "street");

    void ReadPads(LineWords words, string profileName)
    {
        var (name, sides, (start, end)) = (words.Word("the name"), SidesOf(words), Range(words));
        // The index is stored one higher, so that 0 can mean no frontage: the first profile
        // becomes 1, and a null from Styled stays null through the addition and ends as 0.
        int profile = Styled(words, profileName, "frontage", Data.frontageStyle?.profiles.Select(known => known.name)) + 1 ?? 0;
        // Of the profile's measures just the gutter is wanted here; it decides the height that the
        // pad gets when the line names no lift.
        FrontageSpans.Shape(Data.frontageStyle, profile, out float gutter, out _, out _, out _, out _);
        float depth = words.Number("depth", 1f, 50f);
        var pad = new RoadPad
        {
            heightOffset = words.Number("lift", -2f, 2f, gutter > 0f ? BehindGutter : 0f),
            level = words.Flag("level"),
            frontage = profile,
            yardBare = words.Number("bare", 0f, 1f, 0f),
            yardDepth = depth + 0.5f,
        };
        Data.junctions.AddRange(sides.Select(side => new RoadJunction
        {
            name = name,
            kind = JunctionKind.Mouth,
            side = side,
            node = start.Node,
            offset = start.Offset,
            endNode = end.Node,
            endOffset = end.Offset,
            padDepth = depth,
            pad = pad,
        }));
    }

    void ReadJunction(LineWords words)
    {
        var (name, side, place) = (words.Word("the name"), words.Side(), Place(words));
        float flare = words.Number("flare", 0f, 10f, 2f);
        // Gives 0 for auto, 1 for on and 2 for off; a key that is left out counts as auto.
        int Switch(string key) => words.AsChoice(words.Option(key), key, "auto", "on", "off") ?? 0;
        // Legs are parted by commas: legs=30:45,20 is 30 m that turn by 45 degrees and then 20 m
        // straight. Without the key there is a single straight leg of 20 m.
        Data.junctions.Add(new RoadJunction
        {
            name = name,
            kind = JunctionKind.SideRoad,
            side = side,
            node = place.Node,
            offset = place.Offset,
            width = words.Number("width", 2f, 12f),
            lanes = (int)words.Number("lanes", 1f, 2f, 1f),
            grade = words.Number("g", -15f, 15f, 0f),
            angle = words.Number("angle", -60f, 60f, 0f),
            legs = [.. (words.Option("legs") ?? "20").Split(',').Select(leg => JunctionLegOf(words, leg))],
            flareAhead = flare,
            flareBehind = flare,
            openingMargin = 0.5f,
            barricade = words.Flag("barricade"),
            barricadeGap = 1f,
            edgeLines = words.Flag("lines"),
            stopMarking = Switch("stop"),
            stopSign = Switch("sign"),
            centreLine = Switch("centre"),
        });
        // Has to follow the addition above, because the fence refers to the last junction in the
        // list.
        FenceSideRoad(words);
    }

    /// <summary>A length, and after a colon the degrees by which it turns.</summary>
    static JunctionLeg JunctionLegOf(LineWords words, string leg)
    {
        // Splitting into two at most leaves whatever follows the first colon in one piece, so a
        // surplus part reaches the number check instead of being dropped. A leg without a colon
        // has no second part and turns by 0.
        string[] parts = leg.Split(':', 2);
        return new JunctionLeg
        {
            length = words.AsNumber(parts[0], "the length of a leg", 1f, 60f) ?? 1f,
            turn = words.AsNumber(parts.ElementAtOrDefault(1), "the turn of a leg", -120f, 120f) ?? 0f,
        };
    }

    void ReadMark(LineWords words)
    {
        RoadMarkKind[] kinds = Data.roadStyle?.markKinds;
        int? kind = Styled(words, words.Word("the kind"), "road", kinds?.Select(known => known.id));
        // Left and right have opposite signs, so LR adds up to 0 and a single side keeps its own
        // value.
        int side = SidesOf(words).Sum();
        // Without a kind its shape is unknown, and with it whether a range or a single place
        // follows; the word is taken off the line unread. Past this point kinds cannot be null,
        // since Styled gives an index just when it has names.
        if (kind == null)
        {
            words.Word("the place");
            return;
        }
        // A belt covers a range; other shapes stand at one place, which serves as both start and
        // end.
        var (start, end) = kinds[kind.Value].shape == RoadMarkShape.Belt ? Range(words) : Point(words);
        Data.roadMarks.Add(new RoadMark
        {
            kind = kind.Value,
            side = side,
            node = start.Node,
            offset = start.Offset,
            endNode = end.Node,
            endOffset = end.Offset,
            crossingSign = words.AsChoice(words.Option("sign"), "sign", "auto", "on", "off") ?? 0,
        });
    }

    (RoadPlace start, RoadPlace end) Point(LineWords words)
    {
        RoadPlace place = Place(words);
        return (place, place);
    }

    void ReadChannel(LineWords words)
    {
        DrainageProfile[] presets = Data.drainage?.profiles;
        int? preset = Styled(words, words.Word("the kind"), "drainage", presets?.Select(known => known.presetId));
        int[] sides = SidesOf(words);
        if (preset == null)
        {
            words.Word("the place");
            return;
        }
        DrainageProfile profile = presets[preset.Value];
        // A preset is checked when a line uses it, so the fault appears at that line although the
        // cause lies in the style.
        if (profile.Problem() is { } problem) words.Fault($"{profile.presetId}: {problem}", "mend it in the level's drainage style");
        var (start, end) = profile.transverse ? Point(words) : Range(words);
        float setBack = words.Number("back", 0f, 40f, profile.defaultSetback);
        // A transverse channel sits at a single place, so LR yields one channel, with the left
        // side, instead of two.
        Data.channels.AddRange(sides.Take(profile.transverse ? 1 : 2).Select(side => new RoadChannel
        {
            preset = profile.presetId,
            side = side,
            startNode = start.Node,
            startOffset = start.Offset,
            endNode = end.Node,
            endOffset = end.Offset,
            setBack = setBack,
        }));
    }

    void ReadJob(LineWords words)
    {
        var (id, label) = (words.Word("the place's id"), words.Word("the name"));
        // The index is cast straight to JobMouth, so these words must keep the order of its
        // values.
        var mouth = (JobMouth)(words.AsChoice(words.Word("the kind"), "the kind", "branch", "lot", "kerb") ?? 0);
        if (source.Jobs.Find(job => job.Id == id) is { } twin)
            words.Fault($"line {twin.Line} already has this place", "give it another id");
        // Arguments are evaluated from left to right: the side's word is read before the place's,
        // and swapping them would change how a job line is written.
        source.Jobs.Add(new LevelSource.Job(words.Line, id, label, mouth, words.Side(), Place(words), words.Number("back", 0.5f, 60f), EyeOf(words)));
    }

    static Vector2? EyeOf(LineWords words)
    {
        // No eye gives null, which stays distinct from a place that was written down.
        if (words.Option("eye") is not { } eye) return null;
        // The text 4:6 means 4 m across the road and 6 m ahead, stored as x and y in that order.
        if (eye.Split(':') is [var across, var ahead])
            return new(words.AsNumber(across, "a distance", 1f, 30f) ?? 0f, words.AsNumber(ahead, "a distance", 1f, 30f) ?? 0f);
        words.Fault($"\"{eye}\" is not a camera's place", "write the metres across the road from the car, a colon and those ahead of it");
        return null;
    }

    void ReadDrop(LineWords words)
    {
        var drop = new LevelSource.Drop(words.Line, words.Word("the drop's id"), words.Word("the house"), EyeOf(words));
        // The search comes before the addition, or the drop would find itself and fault.
        if (source.Drops.Find(other => other.Id == drop.Id) is { } twin)
            words.Fault($"line {twin.Line} already has this drop", "give it another id");
        source.Drops.Add(drop);
    }
}
