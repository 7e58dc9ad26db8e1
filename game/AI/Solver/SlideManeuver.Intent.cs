using static Vantor.Engine.Maths;

namespace Vantor.AI;

// The slide that is wanted at each place. A schedule is handed in, since a plan is held against the one that it was made for.
public sealed partial class SlideManeuver
{
    /// <summary>The corner's own slide, which for a drift lead fades into a weave on the straights.</summary>
    public DriftIntent IntentAt(in DriftSchedule schedule, float distance)
    {
        DriftIntent corner = schedule.SampleCornerIntent(geometry.Ahead(schedule.Anchor, distance), settings);
        float weight = WeaveWeight(schedule, distance);
        if (weight <= 0f) return corner;

        float swing = MathF.Sin(WeavePhase(distance));
        float widest = MathF.Min(settings.straightSlipDegrees * driver.LeadAngleScale, angleCapability * settings.slipCapabilityFraction);
        float slip = Lerp(corner.Direction * corner.PreferredSlip, -swing * widest, weight);
        float minimum = SmootherStep(InverseLerp(0.3f, 0.7f, MathF.Abs(swing))) * settings.minimumSlipFraction * MathF.Abs(slip);
        return new DriftIntent(MathF.Abs(swing) < 0.3f ? DriftPhase.Transition : DriftPhase.Carry, Sign(slip), MathF.Abs(slip), minimum,
            Lerp(corner.Commitment, 0.9f * settings.maximumCommit, weight));
    }

    /// <summary>Moves a line by the weave, as far as the room to either side allows.</summary>
    public float Weave(in DriftSchedule schedule, float distance, float line, float room)
    {
        float weight = WeaveWeight(schedule, distance);
        return weight > 0f ? Lerp(line, MathF.Sin(WeavePhase(distance)) * MathF.Min(settings.straightWeaveMetres, 0.45f * room), weight) : line;
    }

    float WeaveWeight(in DriftSchedule schedule, float distance)
    {
        if (!driver.IsDriftLead || !settings.leadStraightLinking || settings.straightWeaveMetres <= 0f || !schedule.Valid) return 0f;
        if (!schedule.Requested) return 1f;
        float ahead = geometry.Ahead(schedule.Anchor, distance);
        if (ahead < schedule.PrepareFrom)
            return SmootherStep((schedule.PrepareFrom - ahead) / MathF.Max(0.25f * settings.straightWeaveLength, 12f));
        return schedule.HasNext ? 0f : SmootherStep(InverseLerp(schedule.SustainTo, schedule.ExitTo, ahead));
    }

    /// <summary>In radians. A whole number of waves fits round a loop.</summary>
    float WeavePhase(float distance)
    {
        float wave = MathF.Max(settings.straightWeaveLength, 40f);
        if (geometry.Loop) wave = geometry.Length / MathF.Max(1f, MathF.Round(geometry.Length / wave));
        return Tau * (distance / wave + BotNoise.Hash01(driver.Seed + 2719, 0));
    }
}
