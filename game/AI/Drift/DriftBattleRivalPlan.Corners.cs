using static Vantor.AI.RivalPilotRanges;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Where the rival slides: through every corner, and through the gaps between them that it dares to link.
public sealed partial class DriftBattleRivalPlan
{
    const float UnlinkRamp = 8f, ShortestWeave = 8f, ShortestEndLink = 10f;

    public int LinkedGaps { get; private set; }
    public float EntryLead { get; private set; }
    public float ExitTail { get; private set; }

    void PlanCorners(float judgedStart, float judgedEnd)
    {
        var corners = track.Corners;
        (int first, int last) = (0, corners.Count - 1);
        while (first <= last && corners[first].exitDistance < judgedStart) first++;
        while (first <= last && corners[last].entryDistance > judgedEnd) last--;
        if (first > last) return;

        float establish = At(ranges.establishMetres, driftQuality);
        for (int i = first; i <= last; i++)
        {
            RampCommit(corners[i].entryDistance - EntryLead, corners[i].entryDistance + establish, corners[i].exitDistance + ExitTail);
            if (i < last) PlanGapAfter(i);
        }

        (float entry, float exit) = (corners[first].entryDistance, corners[last].exitDistance);
        if (entry > judgedStart + ShortestEndLink && TryLink(241, first))
        {
            RampCommit(judgedStart - 14f, judgedStart - 4f, entry);
            Weave(judgedStart - ShortestEndLink, entry, 0, corners[first].direction);
        }
        if (exit < judgedEnd - ShortestEndLink && TryLink(251, last))
        {
            FillCommit(exit, judgedEnd + RunOut, 1f);
            Weave(exit, judgedEnd + ShortestEndLink, corners[last].direction, 0);
        }
    }

    void PlanGapAfter(int corner)
    {
        var (before, after) = (track.Corners[corner], track.Corners[corner + 1]);
        if (!TryLink(233, corner))
        {
            UnlinkGap(before.exitDistance + ExitTail, after.entryDistance - EntryLead);
            return;
        }
        FillCommit(before.exitDistance, after.entryDistance, 1f);
        Weave(before.exitDistance, after.entryDistance, before.direction, after.direction);
    }

    bool TryLink(int salt, int corner)
    {
        bool links = BotNoise.Hash01(seed + salt, corner) < At(ranges.linkChance, TransferQuality);
        if (links) LinkedGaps++;
        return links;
    }

    void RampCommit(float from, float full, float to)
    {
        (int first, int last) = Covering(from, to);
        for (int k = first; k <= last; k++)
            commit[k] = MathF.Max(commit[k], Start + k >= full ? 1f : Lerp(0.35f, 1f, InverseLerp(from, full, Start + k)));
    }

    void FillCommit(float from, float to, float value)
    {
        (int first, int last) = Covering(from, to);
        for (int k = first; k <= last; k++) commit[k] = MathF.Max(commit[k], value);
    }

    void UnlinkGap(float from, float to)
    {
        (int first, int last) = Covering(from, to);
        for (int k = first; k <= last; k++)
        {
            float allowed = MathF.Min(InverseLerp(from + UnlinkRamp, from, Start + k), InverseLerp(to - UnlinkRamp, to, Start + k));
            commit[k] = MathF.Min(commit[k], allowed);
        }
    }

    /// <summary>Swings from side to side so as to arrive in the next corner's slide. A direction is 0 where there is no corner.</summary>
    void Weave(float from, float to, int before, int after)
    {
        float length = to - from;
        if (length < ShortestWeave || ranges.weaveAmplitude <= 0f) return;
        float halfWave = Clamp(ranges.weaveHalfSeconds * MathF.Min(car.TopSpeed, AllowedSpeed((from + to) / 2f)), 14f, 34f);
        int swings = CountSwings(length, halfWave, before, after);
        int side = before != 0 ? before : after == 0 ? 1 : swings % 2 == 1 ? after : -after;

        (int first, int last) = (Math.Max(0, CeilToInt(from - Start)), Math.Min(Count - 1, FloorToInt(to - Start)));
        float amplitude = ranges.weaveAmplitude;
        for (int k = first; k <= last; k++) amplitude = MathF.Min(amplitude, 0.4f * (hi[k] - lo[k]));
        for (int k = first; k <= last; k++) lateral[k] += side * amplitude * MathF.Sin(swings * Pi * (Start + k - from) / length);
    }

    /// <summary>Odd between corners that turn alike, even between opposite ones.</summary>
    internal static int CountSwings(float length, float halfWave, int before, int after)
    {
        int swings = RoundToInt(length / halfWave);
        if (before == 0 || after == 0) return Math.Max(swings, 1);
        bool alike = before == after;
        if ((swings % 2 == 1) != alike) swings += halfWave * swings < length ? 1 : -1;
        return Math.Max(swings, alike ? 1 : 0);
    }
}
