/*
 * Hangs each train's already spawned building under a new node and pivot, then gives a mover the
 * rail line to drive that pivot along.
 */
using Vantor.Environment;

namespace Vantor.Track;

/// <summary>Puts the buildings that are trains on their rail lines.</summary>
public static class LevelTrains
{
    public static void Spawn(Node parent, IEnumerable<LevelGameTrain> trains, IReadOnlyList<Node> spawned, RaceTrack? track,
        IInstanceSectors culling, List<RailTrainMover> movers)
    {
        movers.Clear();
        foreach (var train in trains ?? [])
        {
            var body = spawned.ElementAtOrDefault(train.instance);
            // An index outside the spawned buildings gives null; such a train, or one with fewer
            // than two path points, gets no mover, so movers can be shorter than trains.
            if (body == null || train.path is not { Length: >= 2 }) continue;
            var node = new Node(string.IsNullOrEmpty(train.name) ? "Train" : $"Train {train.name}", parent);
            var pivot = new Node("Pivot", node);
            body.SetParent(pivot);
            body.LocalPosition = Vector3.Zero;

            var mover = node.Add<RailTrainMover>();
            // The baked path is in world space, the mover's in the node's.
            mover.Setup([.. train.path.Select(node.PointToLocal)], train.sectors, train.station, train.trigger, train.window,
                train.cruise, train.acceleration, pivot, track, culling, train.instance);
            movers.Add(mover);
        }
    }
}
