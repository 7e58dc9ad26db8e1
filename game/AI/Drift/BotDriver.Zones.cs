using static Vantor.Engine.Maths;

namespace Vantor.AI;

// The scoring zones that a drift lead steers through.
public sealed partial class BotDriver
{
    [AllowNull] float[] driftZoneStarts, driftZoneEnds, driftZoneLaterals;
    int driftZoneCount, driftZoneCursor;

    /// <summary>Road distances and lateral offsets, in road order. The arrays are kept, not copied.</summary>
    public void SetDriftZoneTargets(float[]? starts, float[]? ends, float[]? laterals, int count)
    {
        int shortest = Math.Min(starts?.Length ?? 0, Math.Min(ends?.Length ?? 0, laterals?.Length ?? 0));
        (driftZoneCount, driftZoneCursor) = (Math.Clamp(count, 0, shortest), 0);
        (driftZoneStarts, driftZoneEnds, driftZoneLaterals) = driftZoneCount > 0 ? (starts, ends, laterals) : default;
    }

    void AdvanceZoneCursor(float distance)
    {
        float blend = Settings.skillLadder.zoneBlendMetres;
        while (driftZoneCursor < driftZoneCount && driftZoneEnds[driftZoneCursor] + blend < distance) driftZoneCursor++;
    }

    internal float ApplyDriftZonePull(float distance, float line)
    {
        if (!IsDriftLead) return line;
        float blend = Settings.skillLadder.zoneBlendMetres;
        for (int zone = driftZoneCursor; zone < driftZoneCount && driftZoneStarts[zone] - blend <= distance; zone++)
        {
            (float start, float end) = (driftZoneStarts[zone], driftZoneEnds[zone]);
            float weight = RaceTrackData.Band(distance, start - blend, start, end, end + blend);
            if (weight <= 0f) continue;
            return Lerp(line, driftZoneLaterals[zone] + BotNoise.HashSigned(Seed + 1301, zone) * leadZoneAimError, weight);
        }
        return line;
    }
}
