/*
 * Lays tyre smoke along the path of each wheel's contact with the ground, and sets up sparks for
 * the car's two sides. BuildSystems must run first: it fills wheelSmoke with two entries for each
 * living wheel, one for spinning and one for sliding sideways. DriveWheel then smooths an input
 * into an intensity, turns time and distance into a number of puffs, and has Lay spread them
 * between the last contact point and the present one. What must last from frame to frame lives in
 * the WheelSmoke entry, which is passed by reference.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

public sealed partial class TyreSmokeController
{
    /// <summary>The smoke of one wheel, either of its spinning or of its sliding sideways.</summary>
    struct WheelSmoke
    {
        public WheelController Wheel;
        public ParticleSystem System;
        public bool IsLateral, WasEmitting;
        /// <summary>
        /// In turn: the fraction of a puff still owed, the eased input from 0 to 1, and the seconds
        /// for which emission outlasts the input.
        /// </summary>
        public float EmitAccumulator, SmoothedIntensity, EmitHoldTimer;
        /// <summary>
        /// Null while nothing is emitted, so that a new slide draws no trail from where the last
        /// one ended.
        /// </summary>
        public Vector3? PreviousEmitPoint;
    }

    /// <summary>
    /// Smoke comes up faster than it dies away. The hold bridges short gaps in the input, which
    /// would otherwise each end in a new starting burst.
    /// </summary>
    const float EmissionRiseSharpness = 42f, EmissionFallSharpness = 18f, EmissionHoldTime = 0.075f, LeastInput = 0.005f, ContactLift = 0.02f;
    const float SlipStartBurstCount = 36f, LateralStartBurstCount = 4f, LeastBurst = 0.35f, LeastJump = 3f;
    const float SmokeParticlesPerMeter = 300f, LateralSmokeParticlesPerMeter = 100f;
    const float DriftLookSpeedMinKmh = 30f, DriftLookSpeedMaxKmh = 140f;
    const float DriftSizeMultiplierMin = 0.6f, DriftSizeMultiplierMax = 1.6f, DriftAlphaMultiplierMin = 0.3f, DriftAlphaMultiplierMax = 1.4f;
    const float WallContactSideOffset = 0.9f, WallContactHeightOffset = 0.4f;

    static readonly Color SmokeTint = new(0.86f, 0.87f, 0.9f);
    static readonly Vector3 SmokeDriftVelocity = new(0.16f, 0.18f, 0.16f);
    /// <summary>
    /// In the order of CarWheels, by whose index it is read.
    /// </summary>
    static readonly string[] WheelNames = ["FL", "FR", "RL", "RR"];

    static readonly Gradient SparkFade = new(
        [new(Color.White, 0f), new(new(1f, 0.9f, 0.3f), 0.3f), new(new(1f, 0.4f, 0.05f), 0.65f), new(new(0.3f, 0.1f, 0.05f), 1f)],
        [new(1f, 0f), new(0.9f, 0.3f), new(0.4f, 0.65f), new(0f, 1f)]);

    /// <summary>First what spins, then what slides, each with the front left wheel first.</summary>
    readonly WheelSmoke[] wheelSmoke = new WheelSmoke[2 * CarWheels.Count];
    WheelController[] wheels = [];
    /// <summary>
    /// Sparks at the left and right side, each hung on its wall contact.
    /// </summary>
    ParticleSystem wallSmokeLeft, wallSmokeRight;

    void BuildSystems()
    {
        smokeMaterial ??= Assets.Load<Material>("Materials/TyreSmokeParticle");
        wheels = CarWheels.Of(car);
        for (int i = 0; i < wheelSmoke.Length; i++)
        {
            (bool lateral, int wheel) = (i >= CarWheels.Count, i % CarWheels.Count);
            // The entry stays at its default, without wheel or system, and must not be driven with
            // any input.
            if (!wheels[wheel].IsAlive()) continue;
            string name = (lateral ? "LateralSmoke_" : "WheelspinSmoke_") + WheelNames[wheel];
            wheelSmoke[i] = new WheelSmoke { Wheel = wheels[wheel], IsLateral = lateral, System = AddWheelSystem(name, wheels[wheel].Node, lateral) };
        }
        // A contact that is already set is kept; only a missing one is made, at the car's side.
        wallSmokeLeft = AddWallSystem("L", wallContactLeft ??= AddContact("L", -WallContactSideOffset));
        wallSmokeRight = AddWallSystem("R", wallContactRight ??= AddContact("R", WallContactSideOffset));
    }

    Node AddContact(string side, float x) => new($"WallContact_{side}", Node) { LocalPosition = new(x, WallContactHeightOffset, 0f) };

    ParticleSystem AddWheelSystem(string name, Node wheel, bool lateral)
    {
        // X is the peak opacity, Y the share of life at which it begins to fall; Y must stay above
        // 0.18, where the peak is reached. With peaks this low, only many puffs over each other
        // look dense.
        Vector2 fade = lateral ? new(0.02f, 0.28f) : new(0.025f, 0.45f);
        return new Node(name, wheel).Add(new ParticleSystem
        {
            Material = smokeMaterial,
            maxParticles = lateral ? 600 : 24000,
            startLifetime = lateral ? new(0.0625f, 0.1f) : new(0.15f, 0.225f),
            startColor = SmokeTint,
            startRotation = new(0f, 360f),
            velocityOverLife = ParticleVector.Between(SmokeDriftVelocity * new Vector3(-1f, 0.17f, -1f), SmokeDriftVelocity),
            drag = 0.3f,
            spin = new(-12f, 12f),
            sizeOverLife = new(new CurveKey(0f, 1f, outTangent: 6f), new CurveKey(1f, lateral ? 4.5f : 9f)),
            colorOverLife = new([new(Color.White, 0f)], [new(0f, 0f), new(fade.X, 0.18f), new(fade.X, fade.Y), new(0f, 1f)]),
            sortByDistance = true,
        });
    }

    static ParticleSystem AddWallSystem(string side, Node anchor) => new Node($"WallSmoke_{side}", anchor).Add(new ParticleSystem
    {
        Material = SparkMaterials.Sparks,
        maxParticles = 150,
        startLifetime = new(0.15f, 0.35f),
        startSpeed = new(1.5f, 4f),
        startSize = new(0.03f, 0.07f),
        gravity = 1.5f,
        shape = EmitterShape.Sphere(0.05f),
        velocityOverLife = ParticleVector.Between(new(-2f, 0f, -2f), new(2f, 1.5f, 2f)),
        sizeOverLife = new(new CurveKey(0f, 1f), new CurveKey(1f, 0f, -2f)),
        colorOverLife = SparkFade,
        facing = ParticleFacing.Stretched,
        stretchBySpeed = 0.08f,
        stretchBySize = 1.5f,
        sortByDistance = true,
    });

    /// <summary>
    /// The rate mostPerSecond holds at full intensity and is added to what the distance covered
    /// yields, so a wheel that spins on the spot smokes too.
    /// </summary>
    void DriveWheel(ref WheelSmoke smoke, float input, float mostPerSecond, float dt)
    {
        input = Clamp01(input);
        float sharpness = input > smoke.SmoothedIntensity ? EmissionRiseSharpness : EmissionFallSharpness;
        smoke.SmoothedIntensity = Smooth.Towards(smoke.SmoothedIntensity, input, sharpness, dt);
        // At 60 frames a second the hold lasts four frames after the input has gone.
        smoke.EmitHoldTimer = input > LeastInput ? EmissionHoldTime : smoke.EmitHoldTimer - dt;
        bool emits = smoke.EmitHoldTimer > 0f || smoke.SmoothedIntensity > LeastInput;
        if (!emits)
        {
            smoke.EmitAccumulator = 0f;
            smoke.SmoothedIntensity = 0f;
            smoke.PreviousEmitPoint = null;
            smoke.WasEmitting = false;
            return;
        }

        Vector3 to = smoke.Wheel.Node.Position + Vector3.Down * (car.WheelRadius - ContactLift), from = smoke.PreviousEmitPoint ?? to;
        // A longer step means the car was put elsewhere, and no trail may join the two places. The
        // limit is half a second's drive, 30 m at 60 m/s, but at least 3 m.
        if (Vector3.Distance(from, to) > MathF.Max(LeastJump, car.Speed / 2f)) from = to;
        // The floor of 0.35 makes a soft start visible, as the eased intensity is still low then:
        // at least 13 puffs for a spin, 1 for a slide.
        if (input > LeastInput && !smoke.WasEmitting)
            Lay(smoke, to, to, RoundToInt(MathF.Max(smoke.SmoothedIntensity, LeastBurst) * (smoke.IsLateral ? LateralStartBurstCount : SlipStartBurstCount)));
        float perMetre = smoke.IsLateral ? LateralSmokeParticlesPerMeter : SmokeParticlesPerMeter;
        // A spinning wheel at full intensity that moves 0.5 m in a frame owes 150 puffs for the
        // distance alone, so the trail is equally dense at any speed.
        smoke.EmitAccumulator += smoke.SmoothedIntensity * (dt * mostPerSecond + Vector3.Distance(from, to) * perMetre);
        int count = (int)smoke.EmitAccumulator;
        // The fraction is carried over, or low rates would never add up to a puff.
        smoke.EmitAccumulator -= count;
        Lay(smoke, from, to, count);
        (smoke.PreviousEmitPoint, smoke.WasEmitting) = (to, true);
    }

    void Lay(in WheelSmoke smoke, Vector3 from, Vector3 to, int count)
    {
        float fast = InverseLerp(DriftLookSpeedMinKmh, DriftLookSpeedMaxKmh, car.Speed * 3.6f);
        // Speed and intensity count together: 85 km/h at intensity 0.5 gives 0.5, thus 1.1 times
        // the size and an alpha of 0.85. A burnout needs no speed.
        float look = MathF.Max(Clamp01(car.BurnoutIntensity01), MathF.Sqrt(fast * Clamp01(smoke.SmoothedIntensity)));
        Vector2 size = smoke.IsLateral ? new(0.09f, 0.2f) : new(0.14f, 0.36f);
        // Starts at 1 because the last frame's puffs ended at the point from: four puffs lie at
        // 0.25, 0.5, 0.75 and 1 of the way. A count of 0 never reaches the division.
        for (int i = 1; i <= count; i++)
        {
            smoke.System.Emit(smoke.System.NewParticle() with
            {
                Position = Vector3.Lerp(from, to, i / (float)count),
                Velocity = smoothedCarVelocity * InheritedVelocitySpeedMultiplier + Chance.NewSource().OnSphere() * Chance.Range(0.05f, 0.18f),
                Size = Chance.Range(size.X, size.Y) * Lerp(DriftSizeMultiplierMin, DriftSizeMultiplierMax, look),
                Color = SmokeTint.WithAlpha(Clamp01(Lerp(DriftAlphaMultiplierMin, DriftAlphaMultiplierMax, look))),
            });
        }
    }
}
