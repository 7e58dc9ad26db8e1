/*
 * Makes a smoke particle system for each live tailpipe and sets its values anew every late frame.
 * BuildSmoke runs when the pipes are built and fixes what stays the same. Each frame TrackAirflow
 * must come first: it leaves the wind and speedGrowth01 in fields, from which LookAt and
 * DriveSmoke read. LookAt works out one look for a pipe of size 1, and DriveSmoke scales it to
 * each pipe. The pipes of a car share the wind, the look and one growth curve.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

// The smoke, and the wind of the drive that carries it off.
public sealed partial class ExhaustController
{
    /// <summary>The smoke of one moment, for a pipe of size 1.</summary>
    /// <param name="Rate">Particles a second.</param>
    /// <param name="Push">The outward acceleration that the revs give it.</param>
    readonly record struct SmokeLook(float Rate, Vector2 Size, Color Tint, float Growth, float Push);

    const string SmokeMaterialPath = "Effects/ExhaustSmoke";
    const float ConeDegrees = 14f, LeastRate = 0.01f;

    static readonly ShaderId StreamId = "_Stream";

    [Authored] public Material? smokeMaterial;

    /// <summary>Particles a second from a pipe of size 1, and the shares of that at idle and at the red line.</summary>
    [Authored] public float maxSmokeRate = 28f, idleSmokeFloor = 0.15f, smokeRedlineDensity = 0.45f, smokeRpmResponse = 1.5f;
    [Authored] public Vector2 smokeLifetime = new(0.6f, 1.1f), smokeStartSize = new(0.05f, 0.12f), smokeStartSpeed = new(0.4f, 1.1f);
    [Authored] public float smokeGrowthMultiplier = 3.5f, smokeRedlineSizeMul = 1.25f, smokeExitSpeedFraction = 0.3f;
    [Authored] public Color smokeTint = new(0.32f, 0.32f, 0.34f);
    [Authored] public float smokePeakAlpha = 0.175f;

    /// <summary>Thins the smoke of pipes larger than 1, down to a floor.</summary>
    [Authored] public float smokeBoreDensityCompensation = 1.6f, smokeBoreOpacityFloor = 0.1f;
    [Authored] public float smokeGravityModifier = -0.05f, smokeDrag = 2.5f;
    [Authored] public int smokeMaxParticles = 220;

    /// <summary>The push at full revs, in m/s²; by the share of the revs; and over a particle's life.</summary>
    [Authored] public float revPushAcceleration = 14f;
    /// <summary>
    /// At 45% of the revs the curve gives 0.12, a push of 14 * 0.12 = 1.68 m/s², so most of the
    /// kick comes towards the red line.
    /// </summary>
    [Authored] public Curve revPushRpmResponse = new(new(0f, 0f), new(0.45f, 0.12f, 0.5f, 0.5f), new(1f, 1f, 2f));
    [Authored] public Curve revPushLifetimeShape = new(new(0f, 1f), new(0.18f, 0.55f, -2.6f, -2.6f), new(0.4f, 0f), new(1f, 0f));

    /// <summary>What the car's speed becomes in wind, and how smoke takes it up over its life.</summary>
    [Authored] public float windSpeedFraction = 0.22f, windSpreadScale = 0.3f, maxWindSpeed = 12f, windDirectionResponse = 7f;
    [Authored] public Curve windCatchShape = new(new(0f, 0f), new(0.35f, 0.75f, 2.2f, 2.2f), new(1f, 1f, 0.4f));
    [Authored] public float speedGrowthFullSpeed = 35f, speedGrowthBoost = 1.9f;

    /// <summary>
    /// TrackAirflow alone writes these three and the two fields below; travelDirection means
    /// nothing until travelDirectionValid is set.
    /// </summary>
    Vector3 lastWorldPosition, travelDirection, windVelocityWorld;
    bool travelDirectionValid;
    float speedGrowth01;

    ParticleSystem BuildSmoke(int index)
    {
        smokeMaterial ??= Assets.Load<Material>(SmokeMaterialPath);
        if (smokeMaterial == null)
            Log.Warning("[ExhaustController] No suitable particle shader found. Assign smoke/flame materials for best results.");
        // The node hangs under the pipe and would inherit its scale, so 1 / size cancels it and
        // the size counts just once, in the values below. SizeOf has a floor above zero, which
        // keeps the division finite.
        float size = SizeOf(ports[index]);
        return new Node($"ExhaustSmoke_{index}", ports[index]) { Layer = ports[index].Layer, LocalScale = new(1f / size) }.Add(new ParticleSystem
        {
            Material = smokeMaterial,
            space = ParticleSpace.Local,
            startLifetime = smokeLifetime,
            startSpeed = smokeStartSpeed * (size * smokeExitSpeedFraction),
            startSize = smokeStartSize * size,
            startRotation = new(0f, 360f),
            startColor = smokeTint,
            gravity = smokeGravityModifier,
            drag = MathF.Max(0f, smokeDrag),
            maxParticles = Math.Max(1, smokeMaxParticles),
            shape = EmitterShape.Cone(ConeDegrees, MathF.Max(0.001f, 0.03f * size)),
            colorOverLife = FadeOf(size),
            sortByDistance = true,
        });
    }

    /// <summary>
    /// The peak is set at building, so a change of the tuning shows only after RebuildEffects. With
    /// the defaults a pipe of size 2 keeps 2^-1.6 = 0.33 of the opacity, a peak of 0.058; at size 5
    /// the power gives 0.076 and the floor of 0.1 takes over.
    /// </summary>
    Gradient FadeOf(float size)
    {
        bool thins = size > 1f && smokeBoreDensityCompensation > 0.0001f;
        float peak = Clamp01(smokePeakAlpha
            * (thins ? MathF.Max(smokeBoreOpacityFloor, MathF.Pow(size, -smokeBoreDensityCompensation)) : 1f));
        return new([new(Color.White, 0f)], [new(0f, 0f), new(peak, 0.18f), new(0.7f * peak, 0.5f), new(0f, 1f)]);
    }

    void TrackAirflow()
    {
        Vector3 moved = Node.Position - lastWorldPosition;
        lastWorldPosition = Node.Position;
        // On a halted frame, or after a move of less than 0.1 mm, the last direction stays, as so
        // short a step has no dependable direction to normalize.
        if (Time.Frame > 0f && moved.LengthSquared() > 1e-8f)
        {
            // The first direction is taken whole, since there is none to turn from; later ones are
            // eased in.
            float turn = travelDirectionValid ? Smooth.Factor(windDirectionResponse, Time.Frame) : 1f;
            (travelDirection, travelDirectionValid) = (Vector3.Slerp(travelDirection, moved.Normalized(), turn), true);
        }
        // A speed of 50 makes a wind of 50 * 0.22 * 0.3 = 3.3; the cap of 12 is met only at about
        // 182. A negative speed counts as standing.
        float speed = MathF.Max(0f, source?.Speed ?? 0f), wind = MathF.Min(speed * windSpeedFraction * windSpreadScale, maxWindSpeed);
        speedGrowth01 = Clamp01(speed / MathF.Max(1f, speedGrowthFullSpeed));
        windVelocityWorld = travelDirectionValid && wind > 0.0001f ? travelDirection * -wind : Vector3.Zero;
    }

    /// <summary>
    /// Half revs give a response of 0.5^1.5 = 0.35 and a rate of 28 * (0.15 + 0.3 * 0.35) = 7.2
    /// particles a second, between 4.2 at idle and 12.6 at the red line.
    /// </summary>
    SmokeLook LookAt(float revs)
    {
        float response = Clamp01(MathF.Pow(revs, MathF.Max(0.01f, smokeRpmResponse)));
        // The showcase fades out as the revs rise. At its full value an idling car's share goes
        // from 0.15 to 0.375, which is 10.5 particles a second; the Max in the rate then keeps
        // smoke from thinning again on the way to the red line when idle is above the redline
        // density.
        float showcase = Clamp01((1f - revs) * Clamp01(IdleSmokeShowcase));
        float idle = Clamp01(idleSmokeFloor * (1f + 1.5f * showcase));
        return new(
            maxSmokeRate * Lerp(idle, MathF.Max(idle, smokeRedlineDensity), response),
            smokeStartSize * ((1f + 0.5f * showcase) * Lerp(1f, smokeRedlineSizeMul, response)),
            smokeTint.WithAlpha(Clamp01(smokeTint.A * (1f + 1.4f * showcase))),
            1f + (speedGrowthBoost - 1f) * speedGrowth01,
            revPushAcceleration * MathF.Max(0f, revPushRpmResponse?.Evaluate(revs, revs) ?? revs));
    }

    void DriveSmoke(in PortRuntime port, in SmokeLook look, bool near)
    {
        ParticleSystem smoke = port.Smoke;
        // A pipe too far from the view gets a rate of 0 and is stopped by the same test as one
        // that barely smokes.
        float size = SizeOf(port.Port), rate = near ? look.Rate * size : 0f;
        if (rate > LeastRate) smoke.Play();
        else smoke.Stop();
        if (!smoke.IsPlaying) return;

        smoke.rate = rate;
        (smoke.startSize, smoke.startColor) = (look.Size * size, look.Tint);
        smoke.sizeOverLife = GrowthAt(look.Growth);
        float push = look.Push * size;
        // Both ends of the range are equal, so particles get the same push, and only
        // revPushLifetimeShape varies it, down to nothing at 40% of their life. Below the
        // threshold the default clears the force of an earlier frame.
        smoke.forceOverLife = push > 0.001f
            ? ParticleVector.Between(Vector3.Forward * push, Vector3.Forward * push, ParticleSpace.Local, revPushLifetimeShape)
            : default;
        smoke.velocityOverLife = windVelocityWorld.LengthSquared() > 0.0001f
            ? ParticleVector.Between(windVelocityWorld, windVelocityWorld, ParticleSpace.World, windCatchShape)
            : default;
        // Set even when the wind is zero, or the material would keep the last one.
        smoke.Block.Set(StreamId, windVelocityWorld);
    }

    /// <summary>
    /// Changed in place and handed to each pipe's system, which works because the pipes of one
    /// frame get the same multiple. Standing still it runs from 1 to 3.5; at full speed growth from
    /// 1.9 to 6.65.
    /// </summary>
    Curve growth;

    /// <summary>One curve for all of the car's pipes, which the speed stretches.</summary>
    Curve GrowthAt(float multiple)
    {
        growth ??= new(new CurveKey(0f, 1f), new CurveKey(1f, 1f));
        (growth.keys[0].value, growth.keys[0].outTangent) = (multiple, 3f * multiple);
        growth.keys[1].value = multiple * smokeGrowthMultiplier;
        return growth;
    }
}
