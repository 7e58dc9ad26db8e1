using Vantor.Replay;
using Vantor.UI.Online;

namespace Vantor.Race;

// The score to beat, and how much of it the target had at each zone.
public sealed partial class DriftRecordZoneRun
{
    float[] edges = [];
    int[] splits = [];
    int[]? targetSplits;
    int nextEdge, targetScore;

    public string TargetName { get; private set; } = "YOUR BEST";

    /// <summary>What the target had where the player's car is now.</summary>
    public float TargetAtProgress
    {
        get
        {
            if (targetSplits == null) return Progress01 * targetScore;
            float distance = car.IsAlive() ? CarDistance : startDistance;
            (float place, float points) = (startDistance, 0f);
            for (int i = 0; i <= edges.Length; i++)
            {
                (float edge, int split) = i < edges.Length ? (edges[i], targetSplits[i]) : (startDistance + length, targetScore);
                if (i == edges.Length || edge > distance) return edge > place ? Maths.Remap(distance, place, edge, points, split) : split;
                (place, points) = (edge, split);
            }
            return targetScore;
        }
    }

    /// <summary>Ends the run's splits, two for each zone. What was not reached takes the final score.</summary>
    public int[] FinishSplits()
    {
        while (nextEdge < splits.Length) splits[nextEdge++] = Score;
        return splits;
    }

    /// <summary>A ghost's splits, never falling and never above its score.</summary>
    internal static int[] Tidy(int[] found, int score)
    {
        int reached = 0;
        return Array.ConvertAll(found, split => reached = Math.Max(reached, Math.Min(split, score)));
    }

    /// <summary>Where the car is as the tested point of it enters and leaves each zone.</summary>
    void PlaceEdges()
    {
        edges = new float[2 * Layout.Count];
        splits = new int[2 * Layout.Count];
        nextEdge = 0;
        float last = startDistance;
        for (int i = 0; i < edges.Length; i++)
        {
            DriftBattleZoneLayout.Zone zone = Layout[i / 2];
            float reach = zone.Inner ? Zones.FrontOffset : Zones.RearOffset;
            edges[i] = last = MathF.Max(last, (i % 2 == 0 ? zone.Start : zone.End) - reach);
        }
    }

    void ResolveTarget()
    {
        byte[]? ghost;
        if (RecordsRaceContext.TargetRow is { is_me: false, score: >= 1 } row)
        {
            (targetScore, TargetName) = (row.score, DriverHandle.NameOf(row.username).ToUpperInvariant().OrIfEmpty("TARGET"));
            ghost = GhostCar.ArmedLeaderboardBytes(RecordKey.ArmingKey());
        }
        else
        {
            string key = RecordKey.Current(), carId = SelectionState.SelectedCar?.Id ?? "";
            targetScore = Math.Max(0, DriftRecords.BestScore(key, carId));
            TargetName = targetScore < 1 ? "NO BEST YET" : "YOUR BEST";
            ghost = targetScore < 1 ? null : GhostRecorder.ReadDriftGhost(key, carId);
        }
        bool fits = targetScore > 0 && ghost != null && GhostCar.TryReadScoreSplits(ghost, out targetSplits)
            && targetSplits.Length == edges.Length;
        targetSplits = fits ? Tidy(targetSplits!, targetScore) : null;
    }
}
