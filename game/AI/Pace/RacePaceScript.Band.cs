using static Vantor.Engine.Maths;

namespace Vantor.AI;

// What pulls on the opponent, each from -1 (wait) to 1 (hurry).
public sealed partial class RacePaceScript
{
    float PullTo(float gapSeconds) => ClampSigned((gapSeconds - ActualGapSeconds) / FullBandErrorSeconds);

    void LatchDecider()
    {
        InDecider |= Progress01 >= profile.deciderStart;
        if (ghostRunning || !(InDecider || (profile.shape == RaceScriptShape.Ace && Progress01 >= AceGhostStart))) return;
        ghostRunning = true;
        ghostEntryTime = raceTime;
        ghostEntryReferenceTime = profile.ReferenceTimeAt(Progress01);
    }

    float GhostBand()
    {
        if (!ghostRunning || !profile.HasReference) return 0f;
        float ghostProgress = profile.ReferenceProgressAt(ghostEntryReferenceTime + (raceTime - ghostEntryTime) * deciderPaceFraction);
        GhostGapMetres = RaceLength * (ghostProgress - Progress01);
        float fullGap = MathF.Max(GhostFullMetres, GhostFullSeconds * MathF.Max(SlowestGapSpeed, ai.ForwardSpeed));
        return Clamp(GhostGapMetres / fullGap, -1f, GhostPushCap);
    }

    float ScriptedBand()
    {
        float hold = 1f - SmoothRamp(profile.BandFadeStart, profile.deciderStart, Progress01);
        bool ace = profile.shape == RaceScriptShape.Ace;
        TargetGapSeconds = ace ? ClampSigned(ActualGapSeconds, AceLeashSeconds) : TargetGapAt(Progress01);
        bool onLeash = !ace || MathF.Abs(ActualGapSeconds) > AceLeashSeconds;
        float band = Lerp(GhostBand(), PullTo(TargetGapSeconds), onLeash ? hold : 0f);

        // Nobody carries a large lead into the decider. Up to that lead he may still be helped, or a hunter would never get to pounce.
        bool capped = Progress01 >= profile.BandFadeStart - EntryCapRamp;
        return capped ? MathF.Min(band, PullTo(profile.deciderEntryGapSeconds)) : band;
    }

    /// <summary>Keeps a beaten opponent in the player's mirror, up to the last metres.</summary>
    float ShadowPush()
    {
        if (profile.shadowGapSeconds <= 0f) return 0f;
        float strength = (InDecider ? profile.deciderShadow : 1f) * (1f - InverseLerp(1f - ShadowFinishFade, 1f, Progress01));
        return strength * Clamp01(PullTo(-profile.shadowGapSeconds));
    }
}
