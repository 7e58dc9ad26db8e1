using static Vantor.Engine.Maths;

namespace Vantor.AI;

public enum DriftPhase : byte { Straight, Prepare, Entry, Sustain, Carry, Transition, Exit }

/// <summary>How well a driver's slide matches the one intended.</summary>
public enum DriftStatus : byte { NotRequested, Building, Satisfied, UnderDrift, Limited, Recovery }

/// <summary>The slide that a driver wants at one place. Less than the minimum slip does not count as drifting.</summary>
public readonly record struct DriftIntent(DriftPhase Phase, float Direction, float PreferredSlip, float MinimumSlip, float Commitment)
{
    public bool Requested => Phase != DriftPhase.Straight;
    public bool DemandsSlip => Requested && MinimumSlip > 0.01f;
}

/// <summary>One corner's slide, laid out along the road in metres ahead of the anchor.</summary>
public struct DriftSchedule
{
    public bool Valid, Requested;

    /// <summary>The slide carries on into the next corner, which may turn the other way.</summary>
    public bool HasNext, Opposite;

    /// <summary>The maneuver that it was built for.</summary>
    public int Chain;
    public int Corner;
    public float Anchor, PrepareFrom, EntryFrom, EstablishBy, SustainTo, TransitionTo, CarryTo, ExitTo;
    public float Direction, NextDirection, PreferredSlip, NextSlip, Commitment, NextCommitment;
    public float FeintFrom, FeintTo, FeintAmplitude;

    public readonly float End => !HasNext ? ExitTo : Opposite ? TransitionTo : CarryTo;

    public readonly DriftIntent SampleCornerIntent(float ahead, PredictiveDriftProfile profile)
    {
        if (!Requested || ahead < PrepareFrom) return new DriftIntent { Direction = Direction };
        float least = Clamp01(profile.minimumSlipFraction);
        if (ahead < EntryFrom)
        {
            float prepared = SmoothDrift01(PrepareFrom, EntryFrom, ahead);
            return new(DriftPhase.Prepare, Direction, PreferredSlip * Lerp(0.1f, 0.6f, prepared), 0f, 0.65f * Commitment * prepared);
        }
        if (ahead < EstablishBy)
        {
            float entered = SmoothDrift01(EntryFrom, EstablishBy, ahead);
            return new(DriftPhase.Entry, Direction, PreferredSlip * Lerp(0.6f, 1f, entered), least * PreferredSlip * Square(entered),
                Commitment * Lerp(0.65f, 1f, entered));
        }
        if (ahead < SustainTo) return new(DriftPhase.Sustain, Direction, PreferredSlip, least * PreferredSlip, Commitment);

        float done = SmoothDrift01(SustainTo, End, ahead);
        if (!HasNext) return new(DriftPhase.Exit, Direction, PreferredSlip * (1f - done), 0f, Commitment * (1f - done));
        if (ahead >= End) return new(DriftPhase.Sustain, NextDirection, NextSlip, least * NextSlip, NextCommitment);
        return Opposite ? Transition(done) : Carry(done, least, profile.carrySlipFraction);
    }

    /// <summary>One swing away from the corner just before turning in, in metres to the right.</summary>
    public readonly float SampleFeintOffset(float ahead)
    {
        float share = InverseLerp(FeintFrom, FeintTo, ahead);
        return -Square(Dip(share)) * FeintAmplitude * Direction;
    }

    static float SmoothDrift01(float from, float to, float ahead) => SmootherStep(InverseLerp(from, to, ahead));

    /// <summary>0 at both ends and 1 half way.</summary>
    static float Dip(float share) => 4f * share * (1f - share);

    readonly DriftIntent Transition(float done)
    {
        float slip = Lerp(Direction * PreferredSlip, NextDirection * NextSlip, done);
        float commitment = (1f - 0.35f * Dip(done)) * Lerp(Commitment, NextCommitment, done);
        return new(DriftPhase.Transition, MathF.Abs(slip) > 0.001f ? Sign(slip) : NextDirection, MathF.Abs(slip), 0f, commitment);
    }

    readonly DriftIntent Carry(float done, float least, float carried)
    {
        float slip = Lerp(PreferredSlip, NextSlip, done) * Lerp(1f, carried, Dip(done));
        return new(DriftPhase.Carry, Direction, slip, least * slip, Lerp(Commitment, NextCommitment, done));
    }
}
