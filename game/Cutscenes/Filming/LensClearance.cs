using Vantor.Track;

namespace Vantor.Cutscenes;

/// <summary>Keeps a scene's lens out of walls. Cars, and the open mouths of car parks, are no walls.</summary>
static class LensClearance
{
    const float CameraRadius = 0.25f, CameraClearance = 0.1f, CameraMinimumDistance = 0.5f, MouthReach = 0.25f;

    static readonly RayHit[] occluders = new RayHit[8];
    static readonly Collider[] lensOverlaps = new Collider[8];

    public static bool LensInsideGeometry(RaceTrack? road, Vector3 position)
    {
        bool inside = false;
        int count = Physics.OverlapSphere(position, CameraRadius, lensOverlaps, CutscenePoseRules.BlockMask);
        foreach (var collider in lensOverlaps.AsSpan(0, count))
            inside |= collider.Body == null && !LotMouths.IsMouthCrossing(road, collider, position, MouthReach);
        Array.Clear(lensOverlaps);
        return inside;
    }

    /// <summary>Brings the lens before the first wall that stands between it and what it looks at.</summary>
    public static Vector3 PullIn(RaceTrack? road, Vector3 look, Vector3 position)
    {
        float distance = Vector3.Distance(look, position);
        if (distance <= CameraMinimumDistance) return position;
        Vector3 direction = (position - look) / distance;
        float block = NearestBlock(road, look, direction, distance, out float mouth), beyond = mouth + MouthReach;

        // A cast gives one hit a collider, and the wall that opens here may stand again farther on.
        if (block >= distance && mouth > 0f && distance > beyond)
        {
            float rest = distance - beyond, farther = NearestBlock(road, look + direction * beyond, direction, rest, out _);
            if (farther < rest) block = beyond + farther;
        }
        return block < distance ? look + direction * Math.Max(block - CameraClearance, CameraMinimumDistance) : position;
    }

    static float NearestBlock(RaceTrack? road, Vector3 from, Vector3 direction, float length, out float mouth)
    {
        mouth = 0f;
        int count = Physics.SphereCast(from, CameraRadius, direction, occluders, length, CutscenePoseRules.BlockMask);
        foreach (RayHit hit in occluders.AsSpan(0, count))
        {
            if (hit.Body != null || hit.Distance <= 0f) continue;
            if (LotMouths.IsMouthCrossing(road, hit.Collider, hit.Point, MouthReach)) mouth = hit.Distance;
            else length = Math.Min(length, hit.Distance);
        }
        Array.Clear(occluders);
        return length;
    }
}
