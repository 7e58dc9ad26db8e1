using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Car.Effects;

public sealed partial class SimpleTyreSmoke
{
    /// <summary>What sets dry smoke and wet mist apart.</summary>
    readonly record struct PuffLook(Vector2 Lifetime, Vector2 Size, Vector2 Rise, float Inherit, float Drag, Color Tint, float Growth);

    const float LeastRate = 0.3f, StreamRate = 8f;
    const float RainMistGrowth = 5f, RainMistInherit = 0.7f, RainMistDrag = 1.1f;

    static readonly Vector2 RainMistLifetime = new(0.45f, 0.75f), RainMistStartSize = new(0.3f, 0.5f), RainMistRise = new(0.1f, 0.5f);
    static readonly ShaderId TailLampId = "_TailLamp", StreamId = "_Stream", OwnCarId = "_OwnCar", NextCarId = "_NextCar";

    [Authored] public Material smokeMaterial;

    /// <summary>Puffs a second from one wheel.</summary>
    [Authored] public float maxEmissionRate = 120f, rainMistRate = 70f;

    /// <summary>The front wheels' share of that in a dry slide.</summary>
    [Authored] public float frontSmokeShare = 1f;
    [Authored] public Vector2 lifetime = new(0.7f, 1.1f), startSize = new(0.15f, 0.28f);
    [Authored] public Vector2 startSpeedRange = new(0.2f, 0.5f), riseSpeed = new(0.15f, 0.45f);
    [Authored] public Color tint = new(0.88f, 0.88f, 0.88f, 0.5f), rainMistTint = new(0.86f, 0.88f, 0.9f, 0.32f);

    /// <summary>Shares of a puff's life between which it is at its densest.</summary>
    [Authored] public float fadeInPoint = 0.2f, fadeOutPoint = 0.5f;
    [Authored] public float growthMultiplier = 7.5f, spinSpeed = 25f, inheritCarVelocity = 1f, airDrag = 0.5f, emissionRadius = 0.1f;

    /// <summary>How far the smoke's source turns with the wheel in a full slide.</summary>
    [Authored] public float burnoutOrbitAmount = 0.4f;
    [Authored] public int maxParticles = 800;

    /// <summary>One for each wheel. The mist has its own, so that what is in the air keeps its look where the road turns dry.</summary>
    ParticleSystem[]? smoke, mist;
    RearLightGlowController? rearGlow;
    Vector3 tailLocal;

    /// <summary>Along which all that hangs in the air is drawn out. A rail turns and slows the car in one frame, and the smoke would leap into another shape.</summary>
    Vector3 stream;

    PuffLook DryLook => new(
        Vector2.Max(lifetime, new Vector2(0.05f)), Vector2.Max(startSize, new Vector2(0.01f)), riseSpeed, inheritCarVelocity, airDrag, tint,
        growthMultiplier);

    PuffLook WetLook => new(RainMistLifetime, RainMistStartSize, RainMistRise, RainMistInherit, RainMistDrag, rainMistTint, RainMistGrowth);

    void FindTailLamps()
    {
        rearGlow = Node.FindInChildren<RearLightGlowController>();
        if (Node.FindDescendant("RearLightAnchors") is { ChildCount: > 0 } lamps)
            tailLocal = Node.PointToLocal(lamps.Child(0).Position).WithX(0f);
    }

    ParticleSystem[] BuildPuffs(PuffLook look)
    {
        smokeMaterial ??= Assets.Load<Material>("Materials/TyreSmokeParticle")!;
        if (smokeMaterial == null) Log.Warning("[SimpleTyreSmoke] No particle shader found; assign a smoke material.");
        var systems = new ParticleSystem[CarWheels.Count];
        for (int i = 0; i < systems.Length; i++)
        {
            if (!wheels[i].IsAlive()) continue;
            systems[i] = new Node("SimpleTyreSmoke", wheels[i].Node).Add(new ParticleSystem
            {
                Material = smokeMaterial,
                maxParticles = Math.Max(1, maxParticles),
                shape = EmitterShape.Sphere(MathF.Max(emissionRadius, 0.001f)),
                startLifetime = look.Lifetime,
                startSpeed = startSpeedRange,
                startSize = look.Size,
                startRotation = new(0f, 360f),
                startColor = look.Tint.WithAlpha(1f),
                inheritVelocity = MathF.Max(look.Inherit, 0f),
                velocityOverLife = ParticleVector.Between(Vector3.Up * look.Rise.X, Vector3.Up * look.Rise.Y),
                drag = look.Drag,
                spin = new(-spinSpeed, spinSpeed),
                sizeOverLife = Growth(look.Growth),
                colorOverLife = Opacity(look.Tint.A),
                sortByDistance = true,
                maxScreenSize = 0.21f,
            });
            systems[i].Block.Reserve([TailLampId, StreamId, OwnCarId, NextCarId]);
        }
        return systems;
    }

    static Curve Growth(float multiple) => new(new CurveKey(0f, 1f, outTangent: 3f), new CurveKey(1f, MathF.Max(multiple, 1f)));

    Gradient Opacity(float peak)
    {
        float full = Maths.Clamp01(fadeInPoint), falling = Maths.Clamp01(MathF.Max(fadeOutPoint, full + 0.03f));
        return new Gradient([new(Color.White, 0f)], [new(0f, 0f), new(peak, full), new(peak, falling), new(0f, 1f)]);
    }

    void DrivePuffs(ParticleSystem[] systems, int wheel, float intensity, float mostPerSecond, Vector3 velocity)
    {
        ParticleSystem system = systems[wheel];
        if (system.IsPlaying)
        {
            system.Block.Set(TailLampId, new Vector4(Node.PointToWorld(tailLocal), rearGlow.OrNull()?.CurrentOpacity ?? 0f));
            system.Block.Set(StreamId, new Vector4(stream, systems == mist ? 1f : 0f));
            system.Block.Set(OwnCarId, TailOf(Node));
            CarController_V2? player = GameManager.Instance?.PlayerCar;
            system.Block.Set(NextCarId, player is { IsRunning: true } && player != car ? TailOf(player.Node) : Vector4.Zero);
        }
        system.rate = intensity * mostPerSecond;
        if (system.rate <= LeastRate)
        {
            system.Stop();
            return;
        }

        Node hub = wheels[wheel].Node;
        Vector3 up = Vector3.Lerp(Vector3.Up, hub.Up, Maths.Clamp01(burnoutOrbitAmount) * intensity);
        system.Node.Position = hub.Position - up * MathF.Max(ContactRadius - ContactLift, 0f);
        system.EmitterVelocity = velocity;
        system.Play();
    }

    /// <summary>Where a car ends, which is much the same for all, and where it points.</summary>
    Vector4 TailOf(Node body)
    {
        Vector3 tail = body.PointToWorld(tailLocal), ahead = GroundFx.FlatForward(body);
        return new(tail.X, tail.Z, ahead.X, ahead.Z);
    }
}
