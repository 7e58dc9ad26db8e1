using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

// Backfires: one for each drop in gear, and one whenever the rev limiter cuts in. The engine's voice makes their sound.
public sealed partial class ExhaustController
{
    [Authored] public int downshiftFlameCount = 14, limiterFlameCount = 8;
    [Authored] public float limiterPopThreshold = 0.5f;

    /// <summary>What a pop does to the smoke in the air: speed at the mouth, the metres at which that halves, and its random share.</summary>
    [Authored] public float popPushSpeed = 3.2f, popPushRange = 0.55f, popPushScatter = 0.3f;

    /// <summary>The smoke of a pop.</summary>
    [Authored] public float flameSmokePerFlame = 3f, flameSmokeSizeMul = 1.6f;
    [Authored] public Vector2 flameSmokeSpeed = new(2f, 5f);

    int lastGear = 1;
    bool limiterWasAbove;

    bool IsLimiting => source.RevLimiterPulse > limiterPopThreshold;

    /// <summary>After a jump in time nothing burns on from the moment before.</summary>
    public void BeginAnew()
    {
        ResyncPopTriggers();
        revFlameStrength = nitroFlameStrength = 0f;
        foreach (PortRuntime port in runtime ?? []) port.Flame?.PutOut();
    }

    /// <summary>Takes gear and limiter as they are, so that a jump in time fires no pop.</summary>
    public void ResyncPopTriggers()
    {
        if (source.IsAlive()) (lastGear, limiterWasAbove) = (source.Gear, IsLimiting);
    }

    /// <summary>Dresses all flames in the exhaust's own colours; the next boost brings its own again.</summary>
    public void SetFlameTint(Color tint)
    {
        flameTint = tint;
        ApplyPalette(flameTint, flameCoreTint, flameSheathTint);
    }

    void FirePops(float calm)
    {
        if (source.Gear < lastGear) Pop(RoundToInt(calm * downshiftFlameCount));
        if (IsLimiting && !limiterWasAbove) Pop(RoundToInt(calm * limiterFlameCount));
        ResyncPopTriggers();
    }

    void Pop(int count)
    {
        if (count < 1) return;
        foreach (PortRuntime port in runtime)
        {
            if (port.Flame == null) continue;
            float size = SizeOf(port.Port);
            int equivalent = Math.Max(1, RoundToInt(size * count));
            port.Flame.Burst(equivalent);
            PushSmoke(port.Smoke, count, size);
            EmitPopSmoke(port.Smoke, equivalent, size);
        }
    }

    void PushSmoke(ParticleSystem smoke, int count, float size)
    {
        if (popPushSpeed <= 0.001f) return;
        foreach (ref Particle particle in smoke.Particles)
        {
            float away = particle.Position.Length() / MathF.Max(0.01f, popPushRange * size);
            float speed = MathF.Sqrt(count * 0.125f) * popPushSpeed * size / (away + 1f);
            particle.Velocity += Vector3.Forward * speed + Chance.InsideSphere() * (speed * popPushScatter);
        }
    }

    void EmitPopSmoke(ParticleSystem smoke, int equivalent, float size)
    {
        for (int i = RoundToInt(flameSmokePerFlame * equivalent); i > 0; i--)
        {
            smoke.Emit(smoke.NewParticle() with
            {
                Position = Vector3.Forward * (0.02f * size),
                Velocity = (Vector3.Forward + Chance.InsideSphere() * 0.35f).Normalized() * (size * Chance.Range(flameSmokeSpeed.X, flameSmokeSpeed.Y)),
                Size = smokeStartSize.Y * size * flameSmokeSizeMul * Chance.Range(0.7f, 1.2f),
            });
        }
    }

    void ApplyPalette(Color body, Color core, Color sheath)
    {
        foreach (PortRuntime port in runtime ?? []) port.Flame?.SetPalette(body, core, sheath, flameBrightness);
    }
}
