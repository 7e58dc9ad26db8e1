/*
 * Reads the lines for what is laid over the level, from houses to stages. The leading words are
 * taken in the order in which they stand on the line and the named options after them, so the
 * order of the first calls is part of the syntax. Houses, stages and the track go to source
 * together with their line numbers, the rest straight to Data. Faults are recorded without ending
 * the method, so an entry is added even from a faulty line.
 */
using Vantor.Environment;

namespace Vantor.Bakery.Levels;

public sealed partial class LevelReader
{
    void ReadHouse(LineWords words)
    {
        string name = words.Word("the name"), path = words.Word("the template");
        var template = Assets.Load<Template>(path);
        // Only a path that was given but loads nothing is reported here; the house is added either
        // way, then with a null template.
        if (path != null && template == null)
            words.Fault($"there is no template \"{path}\"", "name its path below content, without the ending");
        source.Houses.Add(new LevelSource.House(
            words.Line, name, template, words.Side(), Place(words), words.Number("back", -15f, 200f), words.Number("turn", -180f, 180f, 0f),
            words.AsNumber(words.Option("lift"), "lift", -60f, 60f), words.Flag("fair")));
    }

    void ReadSculpt(LineWords words)
    {
        // Tuple elements are evaluated from left to right, so reordering them would change the
        // order of words that a line must have.
        var (name, side, place) = (words.Word("the name"), words.Side(), Place(words));
        Data.sculpts.Add(new TerrainSculpt
        {
            name = name,
            side = side,
            node = place.Node,
            offset = place.Offset,
            lateral = words.Number("lateral", 0f, 100f),
            height = words.Number("height", -40f, 40f),
            radius = words.Number("radius", 1f, 100f),
            hardness = words.Number("hardness", 0f, 1f, 0f),
        });
    }

    void ReadPlacement(LineWords words)
    {
        var (kind, side, place) = (words.Word("the kind"), words.Side(), Place(words));
        // The result is not used: the call is there to report a kind that the catalog lacks, while
        // the placement keeps the word itself. Without a catalog the list of choices is empty.
        words.AsChoice(kind, "the kind", [.. (Data.placementStyle?.catalog?.kinds ?? []).Select(known => known.id)]);
        // Ids are handed out in the order of the lines, so a placement line put in earlier shifts
        // the ids of those after it.
        Data.placements.Add(new LevelPlacement
        {
            id = Data.nextPlacementId++,
            kind = kind,
            side = side,
            node = place.Node,
            offset = place.Offset,
            setBack = words.Number("back", 0f, 60f, 0f),
            turn = words.Number("turn", -180f, 180f, 0f),
            lift = words.Number("lift", -5f, 10f, 0f),
            pinned = true,
            junction = -1,
        });
    }

    void ReadFog(LineWords words)
    {
        var (name, (start, end)) = (words.Word("the name"), RangeWithinLap(words));
        var zone = new LevelFogZone
        {
            name = name,
            startNode = start.Node,
            startOffset = start.Offset,
            endNode = end.Node,
            endOffset = end.Offset,
        };
        // The new zone's own blendIn is the fallback, and the one figure sets both ends.
        zone.blendIn = zone.blendOut = words.Number("blend", FogZoneSet.MinBlend, 1000f, zone.blendIn);

        // A zone holds at every time and in every weather, unless the line names some.
        T[] Named<T>() where T : struct, Enum =>
            Enum.GetValues<T>().Where(value => words.Flag(value.ToString().ToLowerInvariant())).ToArray() is [_, ..] some
                ? some
                : Enum.GetValues<T>();
        // Times and weathers are narrowed separately, by flags that are the enum names in lower
        // case: a line that names one weather and no time holds in that weather at every time.
        var (times, weathers) = (Named<TrackTimeOfDay>(), Named<TrackWeather>());
        float density = words.Number("density", FogZoneSet.MinDensityScale, FogZoneSet.MaxDensityScale);
        float smoke = words.Number("smoke", FogZoneSet.MinSmokeScale, FogZoneSet.MaxSmokeScale, 1f);
        float top = words.Number("top", FogZoneSet.MinGradientTop, FogZoneSet.MaxGradientTop, 0f);
        var (low, lowWeight) = Tint(words, "low", 1f);
        var (ridge, ridgeWeight) = Tint(words, "ridge", FogZoneSet.MaxRidgeWeight);
        // Each pair gets a look of its own with the same figures, so two times and three weathers
        // give six looks.
        zone.looks.AddRange(from time in times
                            from weather in weathers
                            select new LevelFogZoneLook
                            {
                                time = time,
                                weather = weather,
                                densityScale = density,
                                smokeOpacityScale = smoke,
                                gradientTop = top,
                                lowColor = low,
                                lowWeight = lowWeight,
                                ridgeShade = ridge,
                                ridgeWeight = ridgeWeight,
                            });
        Data.fogZones.Add(zone);
    }

    /// <summary>A colour and how strongly it counts, such as #F0C8A0:0.5; white and nothing where there is none.</summary>
    static (Color Colour, float Weight) Tint(LineWords words, string key, float most)
    {
        if (words.Option(key) is not { } word) return (Color.White, 0f);
        string[] parts = word.Split(':');
        if (!Color.TryParse(parts[0], out var colour)) words.Fault($"{key} is \"{parts[0]}\", not a colour", "write it like #F0C8A0:0.5");
        // A colour without a weight, as in low=#F0C8A0, counts with the highest weight allowed: 1
        // for low, MaxRidgeWeight for ridge.
        return (colour, words.AsNumber(parts.ElementAtOrDefault(1), $"the weight of {key}", 0f, most) ?? most);
    }

    void ReadCityHide(LineWords words)
    {
        var (name, (start, end)) = (words.Word("the name"), RangeWithinLap(words));
        var zone = new LevelCityHide
        {
            name = name,
            startNode = start.Node,
            startOffset = start.Offset,
            endNode = end.Node,
            endOffset = end.Offset,
        };
        zone.blendIn = zone.blendOut = words.Number("blend", 0f, 1000f, zone.blendIn);
        Data.cityHide.Add(zone);
    }

    void ReadTrack(LineWords words)
    {
        // The check comes before the assignment below because its message needs the earlier line's
        // number; the later line then takes over.
        if (source.TrackId != null) words.Fault($"line {source.TrackLine} already names the track", "keep one track line");
        (source.TrackId, source.TrackLine) = (words.Word("the track's id"), words.Line);
        if (source.TrackId != null && !LegName().IsMatch(source.TrackId))
        {
            words.Fault($"a track cannot be called \"{source.TrackId}\"", "use the name of a file in content/Tracks, without the ending");
            // With the id back at null, a further track line is not reported as a second one.
            source.TrackId = null;
        }
        if (words.Option("garage") is { } garage) source.Garage = PlaceAt(Metres(words, garage));
    }

    void ReadStage(LineWords words)
    {
        var (id, (start, end)) = (words.Word("the stage's id"), RangeWithinLap(words));
        // The search comes before the stage is added, or the stage would find itself. Twins are
        // both kept and Find returns the first, so a third line with the same id is pointed to the
        // first as well.
        if (source.Stages.Find(stage => stage.Id == id) is { } twin)
            words.Fault($"line {twin.Line} already has this stage", "keep one of the two");
        source.Stages.Add(new LevelSource.Stage(words.Line, id, start, end));
    }
}
