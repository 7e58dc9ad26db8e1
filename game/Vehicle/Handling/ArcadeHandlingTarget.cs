/*
 * Scores a player's thumb against an ideal one worked out from a single sample. Evaluate first
 * derives steering from the curvature plus a correction, then a slide from the commitment, the
 * steering and the drivetrain. Trouble pulls that slide back towards grip. The gap between thumb
 * and ideal then feeds the precision, underdrive, overdrive and recovery scores. No history is
 * kept, so samples can be judged in any order.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>Where the thumb would ideally be at one moment of a drive (x steers, y slides), and how the player's compares.</summary>
public static class ArcadeHandlingTarget
{
    public readonly record struct Sample(
        float Curvature, float CornerCommitment, float DesiredSlipDeg, float MaximumSlipDeg,
        float LateralVelocityMs, float MaximumLateralSpeedMs, float SlipAngleDeg, float SlipYawVelocityDegPerSec,
        float SpeedMs, float GripAccelerationMs2, Vector2 PlayerInput, bool PlayerPressed, DrivetrainLayout Drivetrain);

    public readonly record struct Result(
        Vector2 IdealInput, float Precision01, float Underdrive01, float Overdrive01, float Recovery01,
        float DirectionError, float SlideError);

    const float IdealLimit = 0.9f;

    /// <summary>
    /// Front-wheel drive is given more steering and less slide, and layouts other than FWD and AWD
    /// share the last row.
    /// </summary>
    public static void GetDrivetrainFactors(DrivetrainLayout drivetrain, out float direction, out float slide, out float cancellation) =>
        (direction, slide, cancellation) = drivetrain switch
        {
            DrivetrainLayout.FWD => (1.07f, 0.78f, 1.12f),
            DrivetrainLayout.AWD => (1.02f, 0.94f, 1.07f),
            _ => (0.98f, 1.12f, 0.94f),
        };

    public static Result Evaluate(in Sample sample)
    {
        GetDrivetrainFactors(sample.Drivetrain, out float direction, out float slide, out float cancellation);
        float grip = MathF.Max(sample.GripAccelerationMs2, 0.5f);
        // At 20 m/s a curvature of 0.02 asks for 8 m/s², half of a grip of 16, which lies partway
        // up the ramp.
        float roadNeed = SmoothRamp(0.12f, 1.05f, Square(sample.SpeedMs) * MathF.Abs(sample.Curvature) / grip);
        float commitment = Clamp01(MathF.Max(sample.CornerCommitment, roadNeed));
        // The speed floor of 8 m/s keeps a steering hint alive in a bend when the car crawls.
        float lead = Math.Clamp(sample.Curvature * Square(MathF.Max(sample.SpeedMs, 8f)) / grip, -IdealLimit, IdealLimit);
        // The three bounded parts of the correction add up to at most 0.66 before this factor.
        float correction = cancellation * Correction(sample);
        float steering = Math.Clamp(direction * lead + correction, -IdealLimit, IdealLimit);

        Vector2 thumb = sample.PlayerPressed ? Vector2.Clamp(sample.PlayerInput, -Vector2.One, Vector2.One) : Vector2.Zero;
        // While the player presses, the ideal takes over the player's own steering, so the
        // sideways error is 0 and only the slide is judged. When released, the thumb counts as
        // centred and the whole steering is missing.
        float across = sample.PlayerPressed ? thumb.X : steering;
        float trouble = Trouble(sample, commitment);
        // Full trouble asks for -0.9, firmly on the grip side, whatever slide the corner would
        // otherwise earn.
        var ideal = new Vector2(across, ClampSigned(Lerp(IdealSlide(sample, across, commitment, slide), -IdealLimit, trouble)));
        Vector2 error = thumb - ideal;

        // A straight has no side of its own, so the wanted slip supplies it.
        float side = Sign(MathF.Abs(sample.Curvature) > CurvatureSlideSteering.Straight ? sample.Curvature : sample.DesiredSlipDeg);
        float missingSteer = sample.PlayerPressed ? 0f : Clamp01(side * steering / MathF.Max(MathF.Abs(across), 0.1f));
        // The factors multiply, so recovery needs a real correction, steering close to the ideal,
        // actual trouble and a thumb that is not far above the ideal slide.
        float recovery = MathF.Min(MathF.Abs(correction) / 0.12f, 1f) * (1f - MathF.Min(MathF.Abs(error.X) / 0.45f, 1f))
            * trouble * (1f - Clamp01(error.Y / 0.65f));
        return new(
            ideal, Precision(error, sample.SpeedMs),
            Underdrive01: commitment * MathF.Max(missingSteer, 0.7f * Clamp01(-error.Y)),
            Overdrive01: commitment * Clamp01(error.Y) * 0.8f,
            Recovery01: recovery, error.X, error.Y);
    }

    /// <summary>The steering that takes out sideways drift, a wrong slip angle and its swing.</summary>
    static float Correction(in Sample sample) =>
        Math.Clamp(-sample.LateralVelocityMs / MathF.Max(sample.MaximumLateralSpeedMs, 1f), -0.22f, 0.22f)
        + 0.28f * ClampSigned((sample.DesiredSlipDeg - sample.SlipAngleDeg) / MathF.Max(sample.MaximumSlipDeg, 1f))
        + Math.Clamp(sample.SlipYawVelocityDegPerSec / -95f, -0.16f, 0.16f);

    static float IdealSlide(in Sample sample, float steering, float commitment, float drivetrainSlide)
    {
        // Front-wheel drive gets about -0.06 here and the default layout about +0.03.
        float bias = (drivetrainSlide - 1f) * 0.28f;
        // Hard steering at speed can ask for a slide even when the corner itself does not.
        float cue = MathF.Max(commitment, SmoothRamp(6f, 24f, sample.SpeedMs) * SmoothRamp(0.28f, 0.92f, MathF.Abs(steering)));
        // A weak cue gives nearly -0.42 and a full one 0.2, plus the bias.
        float slide = cue <= 0.025f ? 0f : bias + 0.62f * SmoothStep(cue) - 0.42f;
        // The floor is 0 without corner commitment and above 0 with it, so the ideal slide is not
        // negative until trouble pulls it down.
        float floor = SmoothRamp(0.025f, 0.32f, sample.CornerCommitment) * (0.5f * bias + 0.06f + 0.08f * cue);
        return MathF.Max(slide, floor);
    }

    /// <summary>How far the car slides or drifts sideways beyond what the corner calls for.</summary>
    static float Trouble(in Sample sample, float commitment)
    {
        // The first 1.5 degrees of extra slide are free. With 20 wanted, 40 at most and 30.5
        // measured, 9 degrees over 18 give a trouble of 0.5.
        float overSlide = MathF.Abs(sample.SlipAngleDeg) - MathF.Abs(sample.DesiredSlipDeg) - 1.5f;
        // A committed corner tolerates sideways speed up to 0.55 of the maximum, a straight only
        // 0.08.
        float overDrift = MathF.Abs(sample.LateralVelocityMs) - sample.MaximumLateralSpeedMs * Lerp(0.08f, 0.55f, commitment);
        return Clamp01(MathF.Max(
            overSlide / MathF.Max(0.45f * sample.MaximumSlipDeg, 4f), overDrift / MathF.Max(0.45f * sample.MaximumLateralSpeedMs, 1f)));
    }

    static float Precision(Vector2 error, float speed)
    {
        // Steering errors weigh more than slide errors, and the same miss costs more at high
        // speed.
        float distance = MathF.Sqrt(0.72f * Square(error.X) + 0.28f * Square(error.Y)) * Lerp(0.82f, 1.18f, InverseLerp(12f, 42f, speed));
        // The score runs from 0.965 for a perfect thumb down to 0.28, so it reaches neither 1 nor
        // 0.
        return 1f - Lerp(0.035f, 0.72f, SmoothStep(distance));
    }
}
