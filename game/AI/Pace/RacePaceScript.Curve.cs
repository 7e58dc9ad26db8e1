using static Vantor.Engine.Maths;

namespace Vantor.AI;

// The gap that the opponent aims for at each point of the race.
public sealed partial class RacePaceScript
{
    const float BeatStraightMetres = 60f, BeatSnapProgress = 0.08f, QualityFullUntil = 0.4f;

    // X is the share of the band's part of the race, Y the gap in units of the profile's held gap.
    static readonly float[] HunterX = [0f, 0.15f, 0.6f, 0.85f, 1f], HunterY = [0f, -1f, -1f, 0.75f, 0f];
    static readonly float[] FrontX = [0f, 0.12f, 0.5f, 0.75f, 1f], FrontY = [0f, 1f, 1f, 0.2f, 0.4f];
    static readonly float[] SeesawX = [0f, 0.25f, 0.5f, 0.75f, 1f], SeesawY = [0f, 1f, -0.5f, 0.8f, 0.1f];

    float[] beatX = [], beatY = [];

    /// <summary>Nobody can be caught before he has led. Until then a front runner goes for the largest lead of his course.</summary>
    bool IsStillToLead => !hasLed && profile is { shape: RaceScriptShape.FrontRunner, HasAuthoredBeats: true };

    /// <summary>In seconds. A player who drives well early on is let further ahead.</summary>
    public float TargetGapAt(float progress)
    {
        float fadeStart = profile.BandFadeStart;
        float qualityWeight = 1f - InverseLerp(QualityFullUntil, MathF.Max(QualityFullUntil + 0.01f, fadeStart), progress);
        float gap = (IsStillToLead ? beatY.Max() : CurveAt(progress)) - qualityWeight * PlayerQuality * profile.qualityShiftSeconds;
        return Lerp(gap, MathF.Min(gap, profile.deciderEntryGapSeconds), SmoothRamp(fadeStart - EntryCapRamp, fadeStart, progress));
    }

    float CurveAt(float progress)
    {
        for (int i = 1; i < beatX.Length; i++)
            if (progress < beatX[i]) return Lerp(beatY[i - 1], beatY[i], InverseLerp(beatX[i - 1], beatX[i], progress));
        return beatY.Length > 0 ? beatY[^1] : 0f;
    }

    void BuildCurve()
    {
        if (profile is null or { shape: RaceScriptShape.None or RaceScriptShape.Ace }) return;
        if (profile.HasAuthoredBeats)
        {
            (beatX, beatY) = ([.. profile.beats.Select(beat => beat.progress)], [.. profile.beats.Select(beat => beat.gapSeconds)]);
            SpreadBeats(0.001f);
            return;
        }

        (float[] shares, float[] gaps) = profile.shape switch
        {
            RaceScriptShape.Hunter => (HunterX, HunterY),
            RaceScriptShape.Seesaw => (SeesawX, SeesawY),
            _ => (FrontX, FrontY),
        };
        beatX = [.. shares.Select(share => share * MathF.Max(0.05f, profile.BandFadeStart))];
        beatY = [.. gaps.Select(gap => gap * profile.heldGapSeconds)];
        for (int i = 1; i < beatX.Length - 1; i++) beatX[i] = SnapToStraight(beatX[i]);
        SpreadBeats(0.01f);
    }

    void SpreadBeats(float leastStep)
    {
        for (int i = 1; i < beatX.Length; i++) beatX[i] = MathF.Max(beatX[i], beatX[i - 1] + leastStep);
    }

    /// <summary>Places change hands on straights, so the story's turns are moved there.</summary>
    float SnapToStraight(float progress)
    {
        if (RaceLength <= 1f) return progress;
        (float best, float nearest) = (progress, BeatSnapProgress);
        foreach (var (before, after) in track.Corners.Zip(track.Corners.Skip(1)))
        {
            float middle = track.ProgressAt((before.exitDistance + after.entryDistance) / 2f);
            bool usable = after.entryDistance - before.exitDistance >= BeatStraightMetres && middle is > 0f and < 1f;
            if (usable && MathF.Abs(middle - progress) < nearest) (best, nearest) = (middle, MathF.Abs(middle - progress));
        }
        return best;
    }
}
