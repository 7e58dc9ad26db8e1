/*
 * Makes two matching lists from the trains that run on a level's lines: Cars gives the building
 * for each car, and Runs gives the path that this building moves along. Both walk Running in the
 * same order, which alone ties a run to its building, so a change to the order or the filter must
 * reach both. RailSpans must already be resolved for the same data, as lines and samples are read
 * from it while the results are enumerated.
 */
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>Puts the cars of each train into the level: one building each, which moves along a stretch of its line.</summary>
public static class RailTrains
{
    /// <summary>Between the buffers of two cars.</summary>
    const float Coupling = 0.5f;

    public static IEnumerable<LevelBuilding> Cars(LevelData data)
    {
        foreach (var (line, train, prefab) in Running(data))
        {
            for (int car = 0; car < train.cars; car++)
            {
                // Cars stand at the station, each one pitch behind the last: with a pitch of 20.5
                // m the third is 41 m back.
                Vector3 place = RailSpans.PointAt(line, Station(line, train) - car * PitchOf(prefab), out _, out _);
                // The last car is turned round, unless it is the only one.
                bool lookBack = car > 0 && car == train.cars - 1;
                yield return new LevelBuilding
                {
                    name = "",
                    prefab = prefab,
                    position = place,
                    rotation = lookBack ? Turn.AboutUp(180f) : Quaternion.Identity,
                };
            }
        }
    }

    /// <param name="firstCar">The place of the first car among the level's buildings.</param>
    public static IEnumerable<LevelGameTrain> Runs(LevelLayout layout, int firstCar)
    {
        // The index firstCar runs on across trains, so it keeps step with the buildings from Cars.
        foreach (var (line, train, prefab) in Running(layout.Data))
        {
            float start = RailSpans.DistanceAt(line, train.startAnchor, train.startOffset);
            for (int car = 0; car < train.cars; car++, firstCar++)
            {
                // Starts are held at the line's beginning. With a start of 30 m, a station at 200
                // m and a pitch of 20.5 m, the second car starts at 9.5 m and has 170 m to its
                // stop, as the first has.
                float behind = car * PitchOf(prefab), from = MathF.Max(0f, start - behind);
                var (path, sectors) = Stretch(line, from, Station(line, train) - behind);
                yield return new LevelGameTrain
                {
                    name = $"{layout.Data.rails[line.record].name} {car + 1}",
                    instance = firstCar,
                    path = path,
                    sectors = sectors,
                    station = Station(line, train) - behind - from,
                    trigger = layout.Along(train.triggerNode, train.triggerOffset),
                    window = train.triggerWindow,
                    cruise = train.cruise,
                    acceleration = train.acceleration,
                };
            }
        }
    }

    /// <summary>
    /// A train that is off, or whose kind or prefab is not found, yields null here and is left out.
    /// </summary>
    static IEnumerable<(RailSpans.Line Line, RailTrain Train, Template Prefab)> Running(LevelData data) =>
        from line in RailSpans.Lines
        let train = data.rails[line.record].train
        let prefab = train.@on ? data.placementStyle?.catalog?.Find(train.kind)?.prefab : null
        where prefab != null
        select (line, train, prefab);

    static float Station(in RailSpans.Line line, in RailTrain train) => RailSpans.DistanceAt(line, train.stationAnchor, train.stationOffset);

    /// <summary>
    /// The model's length is its size along Z, so the prefab's root must carry the mesh.
    /// </summary>
    static float PitchOf(Template prefab) => prefab.Root.Get<MeshRenderer>().Mesh.Bounds.Size.Z + Coupling;

    /// <summary>
    /// Path and sectors run in parallel, one sector to each point. The ends are interpolated, and
    /// only samples strictly between them are added, so no end appears twice.
    /// </summary>
    static (Vector3[] Path, int[] Sectors) Stretch(in RailSpans.Line line, float from, float to)
    {
        List<Vector3> path = [RailSpans.PointAt(line, from, out _, out int first)];
        List<int> sectors = [RailSpans.Samples[first].sector];
        foreach (ref readonly RailSpans.Sample sample in RailSpans.SamplesOf(line))
        {
            if (sample.distance <= from || sample.distance >= to) continue;
            path.Add(sample.position);
            // A hidden sample is given no sector, even with a road near.
            sectors.Add(sample.state == RailState.Hidden ? -1 : sample.sector);
        }
        path.Add(RailSpans.PointAt(line, to, out _, out int last));
        sectors.Add(RailSpans.Samples[last].sector);
        return ([.. path], [.. sectors]);
    }
}
