using static Vantor.AI.RivalPilotRanges;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// How well the rival hits each zone: a poor one comes late, stays short of the line and leaves early.
public sealed partial class DriftBattleRivalPlan
{
    const float ZoneBlendIn = 12f, ZoneBlendOut = 6f, OuterZoneReserve = 0.4f, WideMiss = 1.5f;

    public int WideZones { get; private set; }

    void PlanZone(DriftStretch stretch, int index)
    {
        DriftStretch.Zone zone = stretch.Zones[index];
        float fullFrom = zone.Start + At(ranges.zoneLateness, zoneAccuracy);
        float fullTo = MathF.Max(fullFrom, zone.End - At(ranges.zoneShortfall, zoneAccuracy));
        (int first, int last) = Covering(fullFrom - ZoneBlendIn, fullTo + ZoneBlendOut);

        (float least, float most) = (float.MinValue, float.MaxValue);
        float reserve = zone.Inner ? 0f : OuterZoneReserve;
        for (int k = first; k <= last; k++) (least, most) = (MathF.Max(least, lo[k] + reserve), MathF.Min(most, hi[k] - reserve));

        // The more the car is turned, the further its nose or tail reaches into the zone by itself.
        float overhang = MathF.Abs(zone.Inner ? stretch.FrontOffset : stretch.RearOffset);
        float reach = overhang * (MathF.Sin(Clamp(BaseAngle, 0f, 80f) * Deg2Rad) - 0.5f);
        float line = ClampSigned(zone.Lateral - zone.Side * reach, stretch.ZoneLimit), miss = RollMiss(index);
        float target = least > most ? (least + most) / 2f : Clamp(Clamp(line, least, most) - zone.Side * miss, least, most);

        for (int k = first; k <= last; k++)
        {
            float weight = MathF.Min(
                SmoothRamp(fullFrom - ZoneBlendIn, fullFrom, Start + k), 1f - SmoothRamp(fullTo, fullTo + ZoneBlendOut, Start + k));
            (lateral[k], commit[k]) = (Lerp(lateral[k], target, weight), MathF.Max(commit[k], weight));
        }
    }

    float RollMiss(int zone)
    {
        float error = At(ranges.zoneAimError, zoneAccuracy);
        if (BotNoise.Hash01(seed + 311, zone) >= At(ranges.zoneWideChance, zoneAccuracy))
            return error * Lerp(0.6f, 1f, MathF.Abs(BotNoise.HashSigned(seed + 307, zone)));
        WideZones++;
        return error + WideMiss;
    }
}
