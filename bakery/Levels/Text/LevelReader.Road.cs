/*
 * Builds the road's course from anchor and leg lines, lays its nodes, and resolves the places that
 * other lines name to metres along it. Legs are strung end to end, since each starts at the
 * course's length so far. CompleteRoad then makes sure of a leg and of an anchor at 0 m, and
 * LayNodes sets sectors and default widths on the nodes. Faulty lines still leave a leg or anchor
 * behind, but mark the road as guessed; NodesBetween reads that through source.RoadIsSound and
 * then holds back its complaint about empty ranges.
 */
using System.Text.RegularExpressions;

namespace Vantor.Bakery.Levels;

public sealed partial class LevelReader
{
    const float ShortestLeg = 4f, LongestLeg = 2000f, TightestRadius = 8f, SteepestGrade = 10f, MapReach = 20000f;
    const float DefaultRoadside = 16f;

    float sectorLength = 120f;
    bool guessedRoad;

    RoadCourse Course => source.Course;

    void ReadSector(LineWords words) => sectorLength = words.Number("every", 30f, 500f);

    void ReadAnchor(LineWords words)
    {
        // Takes the next word at each call, so the calls must stay in the order x, y, z.
        float Coordinate(string axis) => words.AsNumber(words.Word($"the anchor's {axis}"), axis, -MapReach, MapReach) ?? 0f;

        var position = new Vector3(Coordinate("x"), Coordinate("y"), Coordinate("z"));
        // The anchor starts at the length read so far and thus applies from the leg below it on.
        // Above the first leg that is 0, which CompleteRoad looks for.
        Course.Anchors.Add(new RoadCourse.Anchor(words.Line, Course.Length, position, words.Number("heading", -360f, 360f, 0f)));
        guessedRoad |= words.Faulty;
    }

    void ReadLeg(LineWords words)
    {
        string name = words.Word("the leg's name") ?? "";
        // Metres reads "end" as the road's length and Range reads "all" as the whole road. Letters
        // and digits alone also keep a name free of the @, +, - and dots by which places and
        // ranges are taken apart.
        if (name != "" && (!LegName().IsMatch(name) || name is "end" or "all"))
            words.Fault($"a leg cannot be called \"{name}\"", "use letters and digits, a letter first, and neither \"end\" nor \"all\"");
        if (Course.Legs.Find(leg => leg.Name == name) is { } twin)
            words.Fault($"line {twin.Line} already has a leg \"{name}\"", "give this one another name");

        var (length, turn) = ReadLegShape(words);
        float grade = words.Number("g", -SteepestGrade, SteepestGrade, 0f);
        // A faulty leg is added too, so that later lines can still name it. The lower bound covers
        // a bend that came out too short: r=8 and a=10 give 1.4 m, which faults and is stored as 4
        // m.
        Course.Legs.Add(new RoadCourse.Leg(words.Line, name, Course.Length, MathF.Max(length, ShortestLeg), turn, grade));
        guessedRoad |= words.Faulty;
    }

    static (float length, float turn) ReadLegShape(LineWords words)
    {
        // The index less one is the sign of the turn: left -1, straight 0, right 1. An unknown
        // word stays null.
        int? shape = words.AsChoice(words.Word("the leg's shape"), "a leg", "left", "straight", "right") - 1;
        if (shape == 0 || (shape == null && words.HasWord))
            return (words.AsNumber(words.Word("the length"), "the length", ShortestLeg, LongestLeg) ?? LongestLeg, 0f);

        float radius = words.Number("r", TightestRadius, LongestLeg), angle = words.Number("a", 1f, 270f);
        // Arc length is the radius times the angle in radians: r=50 and a=90 give 78.5 m.
        float length = radius * angle * Maths.Deg2Rad;
        if (words.Faulty) return (LongestLeg, 0f);
        if (length < ShortestLeg)
            words.Fault($"the bend is only {length:0.#} m long", $"widen it to {ShortestLeg} m or join it to the next");
        return (length, angle * shape.Value);
    }

    /// <summary>Stands in for what a road cannot do without.</summary>
    void CompleteRoad()
    {
        if (Course.Legs.Count == 0)
        {
            source.Fault(1, "the level has no road", $"add legs like: {Kinds["leg"].Example}");
            Course.Legs.Add(new RoadCourse.Leg(1, "", 0f, LongestLeg, 0f, 0f));
            guessedRoad = true;
        }
        else if (Course.Anchors is not [{ Start: 0f }, ..])
            source.Fault(Course.Legs[0].Line, "the road starts nowhere", $"put an anchor before this leg: {Kinds["anchor"].Example}");

        // The anchor with Start 0 has to be first in the list; one that was read below a leg
        // starts later and does not count.
        if (Course.Anchors is not [{ Start: 0f }, ..])
            Course.Anchors.Insert(0, new RoadCourse.Anchor(Course.Legs[0].Line, 0f, default, 0f));
        source.RoadIsSound = !guessedRoad;
    }

    void ReadNode(LineWords words) => Course.ForcedNodes.Add(Metres(words, words.Word("the place")));

    void LayNodes()
    {
        // Fills the nodes and their metres, which the loop walks side by side. The widths set
        // there are defaults that side lines overwrite, so those must be applied afterwards.
        Course.Lay(source);
        float half = (Data.roadStyle ?? new RoadStyle()).baseHalfWidth, sectorStart = 0f;
        for (int n = 0; n < Data.nodes.Count; n++)
        {
            // Counting anew from each anchor keeps an edit from moving the sectors of the whole road.
            float metres = Course.NodeMetres[n], nextAnchor = Course.Anchors.Find(anchor => anchor.Start >= metres)?.Start ?? Course.Length;
            // The second condition avoids a short rest before an anchor: with sectors of 120 m and
            // an anchor at 290 m, a node at 240 m starts none because 50 m is less than 60, so
            // that sector runs from 120 to 290.
            bool due = metres - sectorStart >= sectorLength && nextAnchor - metres >= sectorLength / 2f;
            // A node exactly at an anchor starts a sector, however short the one before; a node at
            // the road's very end does not.
            bool starts = due || (metres == nextAnchor && metres < Course.Length);
            if (starts) sectorStart = metres;
            Data.nodes[n] = Data.nodes[n] with
            {
                sectorStart = starts,
                widthLeft = half,
                widthRight = half,
                outerLeft = DefaultRoadside,
                outerRight = DefaultRoadside,
            };
        }
    }

    RoadPlace Place(LineWords words) => PlaceAt(Metres(words, words.Word("the place")));

    /// <summary>On a loop a range may end before its start: it then runs over the seam.</summary>
    (RoadPlace start, RoadPlace end) Range(LineWords words)
    {
        string word = words.Word("the range");
        if (word is null or "all") return (PlaceAt(0f), PlaceAt(Course.Length));
        if (word.Split("..") is not [var from, var to])
        {
            words.Fault($"\"{word}\" is not a range", "write two places with two dots between them, or \"all\"");
            return (PlaceAt(0f), PlaceAt(0f));
        }
        var (start, end) = (Metres(words, from), Metres(words, to));
        if (!words.Faulty && (end == start || (end < start && !Data.closedLoop)))
            words.Fault($"\"{word}\" does not end after its start", "name the earlier place first");
        return (PlaceAt(start), PlaceAt(end));
    }

    /// <summary>For what the game looks up by plain distance, which starts anew at the seam.</summary>
    (RoadPlace start, RoadPlace end) RangeWithinLap(LineWords words)
    {
        var (start, end) = Range(words);
        if (end.Metres < start.Metres && !words.Faulty)
            words.Fault($"a {words.Keyword} line cannot run over the seam of the loop", "let it stop at \"end\"");
        return (start, end);
    }

    RoadPlace PlaceAt(float metres) => source.PlaceAt(metres);

    float Metres(LineWords words, string place)
    {
        if (place == null) return 0f;
        if (place.StartsWith('@')) return words.AsNumber(place[1..], "the distance", 0f, Course.Length) ?? 0f;

        int sign = place.IndexOfAny(['+', '-']);
        string name = sign < 0 ? place : place[..sign];
        float offset = sign < 0 ? 0f : words.AsNumber(place[sign..], $"the offset from {name}", -Course.Length, Course.Length) ?? 0f;
        // An unknown leg makes the start null, and null plus the offset stays null, which is what
        // the pattern catches.
        if ((name == "end" ? Course.Length : Course.Legs.Find(leg => leg.Name == name)?.Start) + offset is not { } metres)
        {
            words.Fault($"there is no leg \"{name}\"", LineWords.Suggest(name, Course.Legs.Select(leg => leg.Name).Append("end")));
            return 0f;
        }
        if (metres >= 0f && metres <= Course.Length) return metres;
        // On a loop of 1000 m, end+20 becomes 20. Plain "end" has already returned as 1000, so a
        // range can reach the seam without collapsing to 0.
        if (Data.closedLoop) return Maths.Repeat(metres, Course.Length);
        words.Fault($"\"{place}\" lies beyond the road's ends", $"stay within its {Course.Length:0} m");
        return Math.Clamp(metres, 0f, Course.Length);
    }

    [GeneratedRegex("^[A-Za-z][A-Za-z0-9]*$")]
    private static partial Regex LegName();
}
