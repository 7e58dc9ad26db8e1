using Vantor.App;
using Vantor.Environment;
using Vantor.Vehicle;

namespace Vantor.Car.Effects;

/// <summary>
/// The smoke of sliding tyres, and in rain their mist and spray. Its measure of a wheel's slide also drives marks and squeal.
/// </summary>
public sealed partial class SimpleTyreSmoke : Component
{
    /// <summary>Metres by which a tyre's contact is taken to lie above the ground.</summary>
    const float ContactLift = 0.02f;

    /// <summary>Metres a second: of the tyre sideways, and of the car.</summary>
    [Authored] public float slideStartSpeed = 3f, slideFullSpeed = 9f, minCarSpeed = 4f;

    CarController_V2 car;
    ISlideSmokeSource source;
    WheelController[] wheels;
    GroundFx.RoadLink roadLink;

    public float ContactRadius => source?.WheelRadius ?? car.OrNull()?.WheelRadius ?? 0.3f;
    public bool Scripted => source == null && car is { ScriptedPoseActive: true };

    protected override int Order => HookOrder.AfterCameras;

    ParticleSystem?[] AllPuffs => [.. smoke ?? [], .. mist ?? []];
    bool IsDriven => car.IsAlive() && car.Enabled && car.Rigidbody != null;
    bool IsRolling => source?.SlideEffectsActive ?? (Scripted || (IsDriven && car.GroundedWheelCount >= 1));
    float Speed => !IsRolling ? 0f : source?.Speed ?? (Scripted ? car.ScriptedKinematics.Speed : car.Speed);

    /// <summary>For a car that only mirrors a drive: a ghost, a replay, another player.</summary>
    public void SetSource(ISlideSmokeSource slideSource) => source = slideSource;

    /// <summary>Metres a second at which the tyre moves sideways over the ground.</summary>
    public float GetWheelSlideSpeed(WheelController wheel)
    {
        if (!wheel.IsAlive() || Speed < minCarSpeed) return 0f;
        Vector3 contact = wheel.Node.Position + Vector3.Down * (ContactRadius - ContactLift);
        return MathF.Abs(Vector3.Dot(VelocityAt(contact), GroundFx.Along(Node.Right.Flat, Vector3.Zero)));
    }

    public float GetWheelSlideIntensity(WheelController wheel) =>
        MathF.Max(Ramp(GetWheelSlideSpeed(wheel), slideStartSpeed, slideFullSpeed), GetLaunchSpin(wheel));

    /// <summary>At the start the driven wheels spin on the spot.</summary>
    float GetLaunchSpin(WheelController wheel)
    {
        (float spin, DrivetrainLayout? layout) = source is ITyreEffectSource mirrored ? (mirrored.BurnoutIntensity01, mirrored.DriveLayout)
            : source == null && !Scripted && IsDriven ? (car.BurnoutIntensity01, car.AppliedDefinition?.drivetrain)
            : (0f, null);
        if (spin <= 0f) return 0f;
        bool front = CarWheels.IsFront(Array.IndexOf(wheels, wheel));
        return layout switch { DrivetrainLayout.FWD => front, DrivetrainLayout.RWD => !front, _ => true } ? spin : 0f;
    }

    protected override void OnCreate() => car = Node.Get<CarController_V2>()!;

    protected override void OnFirstFrame()
    {
        car ??= Node.Get<CarController_V2>()!;
        wheels = CarWheels.Of(car);
        FindTailLamps();
        smoke = BuildPuffs(DryLook);
        SetWet(WorldRainController.IsRaining);
    }

    protected override void OnEnable()
    {
        WorldRainController.RainChanged += SetWet;
        SetWet(WorldRainController.IsRaining);
    }

    protected override void OnDisable()
    {
        WorldRainController.RainChanged -= SetWet;
        foreach (var system in AllPuffs) system?.Stop();
    }

    protected override void OnLateFrame()
    {
        if (smoke == null) return;
        Vector3 velocity = VelocityAt(Node.Position);
        velocity.Y = Maths.ClampSigned(velocity.Y, 2f);
        stream = Smooth.Towards(stream, velocity.Flat, StreamRate, Time.Frame);
        float roadWet = WorldRainController.WetUnder(car, Node.Position, ref roadLink);
        float rush = IsRolling ? Ramp(velocity.Flat.Length(), sprayStartSpeed, sprayFullSpeed) : 0f;
        float away = GroundFx.ViewMetres(Node.Position);
        for (int i = 0; i < wheels.Length; i++)
        {
            if (!smoke[i].IsAlive()) continue;
            bool front = CarWheels.IsFront(i);
            float slide = GetWheelSlideIntensity(wheels[i]), detail = DetailAt(i, away), dry = slide * (1f - roadWet);
            float share = front ? MathF.Max(frontSmokeShare, GetLaunchSpin(wheels[i])) : 1f;
            // Where puffs are few they are thin, or each would float by as a ball.
            smoke[i].startColor = tint.WithAlpha(Maths.Lerp(0.16f, 1f, dry * share));
            DrivePuffs(smoke, i, dry, detail * maxEmissionRate * share, velocity);
            if (mist == null) continue;
            float plume = roadWet * ((front ? frontSprayShare : 1f) * rush + slide * slideSprayBoost), most = slideSprayBoost + 1f;
            DrivePuffs(mist, i, Maths.Clamp01(plume / most), detail * rainMistRate * most, velocity);
            if (spray != null) EmitSpray(i, plume * detail, velocity);
        }
    }

    protected override void OnDestroy()
    {
        foreach (var system in AllPuffs) system.OrNull()?.Node.Destroy();
        spray.OrNull()?.Node.Destroy();
        spray?.Material!.Destroy();
    }

    static float Ramp(float value, float start, float full) => Maths.InverseLerp(start, MathF.Max(full, start + 0.1f), value);

    /// <summary>Every puff is paid for in pixels, so far cars and weak devices make fewer, and far cars none at their front wheels.</summary>
    static float DetailAt(int wheel, float metres) => MathF.Min(1f, 2f * GraphicsProfileController.Current.EffectDensity)
        * (CarWheels.IsFront(wheel)
            ? Maths.InverseLerp(16f, 9f, metres)
            : Maths.Remap(metres, 8f, 35f, 1f, 0.45f) * Maths.InverseLerp(130f, 90f, metres));

    Vector3 VelocityAt(Vector3 point)
    {
        if (source != null) return source.GetContactPointVelocity(point);
        if (!Scripted) return IsDriven ? car.Rigidbody.VelocityAt(point) : Vector3.Zero;
        var motion = car.ScriptedKinematics;
        Vector3 spin = Vector3.Up * (motion.BodyYawRate * Maths.Deg2Rad);
        return motion.TravelDirection * motion.Speed + Vector3.Cross(spin, point - Node.Position);
    }

    void SetWet(bool raining)
    {
        if (!raining || smoke == null) return;
        mist ??= BuildPuffs(WetLook);
        spray ??= BuildSpray();
    }
}
