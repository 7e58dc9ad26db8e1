using Vantor.Car;
using Vantor.UI.Framework;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>Drives a job's car out of its place and into the next, while the player watches.</summary>
/// <param name="hud">Says that both ways can be skipped.</param>
public sealed class Chauffeur(Component owner, CarController_V2 car, SiteShot shot, PartsRunHud hud)
{
    /// <summary>How long the parked car is shown.</summary>
    public const float RevealHoldSeconds = 0.5f;

    const float DriftDegreesPerAcceleration = 5f, SlideGripShare = 0.8f;

    /// <summary>Metres from the car's middle to its axles. Both stay on the way out, or a truck would swing round on the spot in its tight bend.</summary>
    const float AxleReach = 1.5f;

    const float PullOutEase = 1.5f, ArrivalShotMetres = 28f, ShotClearance = 12f;
    const float SlowestEntry = 3f, ArrivalAcceleration = 2f, ArrivalGrip = 4f, StraightenSeconds = 0.9f;
    const float SkipWipeScale = 0.7f, SkipWipeHold = 0.15f;

    static readonly Vector3 CameraBeforeCar = new(2f, 2f, 13f);

    readonly ScriptedDriveRun run = new();
    HoldToSkip skipHold;

    public bool Skipped { get; private set; }
    public float Remaining => run.Remaining;

    public static DitheredMenuTransition? Wipe => Scenes.Find<MenuUIManager>()?.DitheredTransition;

    /// <summary>Ends with the path, or as soon as it may not go on. A held finger skips to the end.</summary>
    public IEnumerator PullOut(ScriptedDrivePath path, Vector3 parkedForward, Leaving how, Func<bool> goOn)
    {
        run.Begin(
            path, 0f, how.Acceleration, how.Deceleration, how.ReleaseSpeed, how.DriftDegrees, SlideGripShare * how.CornerGrip,
            DriftDegreesPerAcceleration);
        OfferSkip();
        while (goOn() && !run.Done)
        {
            if (shot.Stands && IsSkipHeld())
            {
                run.Finish();
                shot.ReleaseShot();
            }
            else run.Step(Time.Frame);
            // A rest that takes less than half a frame would be seen as a halt, as would a hand-over in the next one.
            if (run.Remaining < run.Speed * Time.Frame / 2f) run.Finish();
            Vector3 along = path.Sample(run.Distance + AxleReach) - path.Sample(run.Distance - AxleReach);
            Vector3 facing = Turn.AboutUp(run.Slip) * JobArrivalDrive.Flat(along);
            if (run.Distance < PullOutEase) facing = Vector3.Slerp(parkedForward, facing, run.Distance / PullOutEase);
            car.DriveScripted(run.Position, facing, run.Speed, 0f, parkedSteer: 0f);
            shot.LetPass();
            // Followed by the camera, the car is about to be the player's.
            if (!shot.Stands || run.Done) hud.SetSkipHint(false);
            if (!run.Done) yield return null;
        }
    }

    /// <summary>Takes the car over as it is, sideways or not, and parks it. A held finger skips to the end.</summary>
    public IEnumerator PullIn(ScriptedDrivePath path, float deceleration, Parking place, Func<bool> goOn)
    {
        float entrySlip = JobArrivalDrive.Flat(path.Direction(0f)).SignedAngle(JobArrivalDrive.Flat(car.Node.Forward), Vector3.Up);
        float entrySpeed = MathF.Max(car.ActualSpeed, SlowestEntry);
        run.Begin(path, entrySpeed, ArrivalAcceleration, deceleration, 0f, 0f, ArrivalGrip, DriftDegreesPerAcceleration);
        OfferSkip();
        // A physics step began this, but the car is seen between two of them.
        yield return null;
        Vector3? beside = null;
        for (float elapsed = Time.Frame; !run.Done; elapsed += Time.Frame)
        {
            if (!goOn()) yield break;
            if (!Skipped && IsSkipHeld()) Skip(place, goOn);
            if (run.Done) break;
            run.Step(Time.Frame);
            beside ??= (car.Node.Position - run.Position).Flat;
            float before = 1f - Maths.SmoothStep(elapsed / StraightenSeconds);
            // A car that passes close by the camera would fill the picture.
            bool clear = Vector3.Distance(run.Position, place.Camera) > ShotClearance;
            if (clear && run.Remaining < place.ShotMetres) shot.SetShot(place.Camera, mayGlide: true);

            // The lens that the shot takes over still stands behind the car as it was shown last.
            car.DriveScripted(run.Position + before * beside.Value, Turn.AboutUp(before * entrySlip) * run.Facing, run.Speed, 0f);
            yield return null;
        }
        if (!goOn()) yield break;
        shot.SetShot(place.Camera);
        car.DriveScripted(place.Position, place.Forward, 0f, 0f);
        hud.SetSkipHint(false);
    }

    void OfferSkip()
    {
        skipHold.Reset();
        Skipped = false;
        hud.SetSkipHint(true);
    }

    bool IsSkipHeld()
    {
        bool held = skipHold.Tick(Time.UnscaledFrame);
        if (held) hud.SetSkipHint(false);
        else hud.SetSkipProgress(skipHold.Progress);
        return held;
    }

    // Before the cut to the site, the cut itself hides the jump.
    void Skip(Parking place, Func<bool> goOn)
    {
        Skipped = true;
        if (run.Remaining >= place.ShotMetres || Wipe is not { } wipe) run.Finish();
        else owner.StartRoutine(CoverSkip(wipe, goOn));
    }

    IEnumerator CoverSkip(DitheredMenuTransition wipe, Func<bool> goOn)
    {
        void OnCovered()
        {
            if (wipe.Covered && goOn()) run.Finish();
        }
        return wipe.Play(OnCovered, durationScale: SkipWipeScale, minimumHoldSeconds: SkipWipeHold, blockInput: false);
    }

    /// <summary>In metres, seconds and degrees.</summary>
    public sealed record Leaving(float Acceleration, float Deceleration, float ReleaseSpeed, float DriftDegrees, float CornerGrip);

    public sealed record Parking(Vector3 Position, Vector3 Forward, Vector3 Camera)
    {
        /// <summary>How much of the way is left when the camera takes over.</summary>
        public float ShotMetres { get; private init; } = ArrivalShotMetres;

        /// <summary>
        /// On a side road the place's camera, which sees a car come out, would only see the back of this one. The one before it sees the
        /// car as it turns in, and earlier only what lies between the roads.
        /// </summary>
        public Parking SeenFromTheFront() => Vector3.Dot(Camera - Position, Forward) > 0f ? this
            : this with { Camera = Position + Turn.Look(Forward) * CameraBeforeCar, ShotMetres = 17f };
    }
}
