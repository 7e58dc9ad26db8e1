using Vantor.Story;

namespace Vantor.Race;

public enum RaceLossReason { None, CornerTime, StraightTime, NitroUnused, WallTouches, BuildGap }

/// <summary>The value is seconds, a count or a number of upgrade stages, by the reason.</summary>
public readonly record struct RaceLossEntry(RaceLossReason Reason, float Value)
{
    public static RaceLossEntry None => default;
}

/// <summary>Picks the two most telling reasons why a race was lost.</summary>
public static class RaceLossReport
{
    const float NoticeableSeconds = 0.3f;

    /// <summary>The stages of parts that the player lacks. The seconds that they cost on the road weigh more, and would hide them.</summary>
    public static RaceLossEntry BuildGap(RaceFightLog log) =>
        log.RivalStage > log.PlayerStage ? new(RaceLossReason.BuildGap, log.RivalStage - log.PlayerStage) : RaceLossEntry.None;

    public static void Build(RaceFightLog log, RaceConfig? config, out RaceLossEntry first, out RaceLossEntry second)
    {
        first = second = RaceLossEntry.None;
        if (log is not { RunSeconds: > 0f } || config is { IsChase: true }) return;
        (RaceLossEntry Entry, float Score) best = default, next = default;
        (float corners, float straights, float stages) = (log.CornerSecondsLost, log.StraightSecondsLost, BuildGap(log).Value);

        if (stages >= 1f) Consider(RaceLossReason.BuildGap, stages, 1f + stages / 2f);
        if (corners >= NoticeableSeconds) Consider(RaceLossReason.CornerTime, corners, corners * 2f);
        if (straights >= NoticeableSeconds) Consider(RaceLossReason.StraightTime, straights, straights / 0.6f);
        Consider(RaceLossReason.NitroUnused, log.PlayerNitroUnused, log.PlayerNitroUnused * 0.6f);
        if (log.PlayerWallTouches >= 2) Consider(RaceLossReason.WallTouches, log.PlayerWallTouches, log.PlayerWallTouches * 0.4f);
        (first, second) = (best.Entry, next.Entry);

        void Consider(RaceLossReason reason, float value, float score)
        {
            var candidate = (new RaceLossEntry(reason, value), score);
            if (score > best.Score) (best, next) = (candidate, best);
            else if (score > next.Score) next = candidate;
        }
    }
}
