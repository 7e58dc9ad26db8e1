namespace Vantor.Engine;

/// <summary>
/// Smoke, sparks, spray and the like: small pictures that are born, drift and fade. Once its buffers have grown to what it needs it
/// allocates nothing. It moves after all other hooks, whether or not a camera sees it.
/// </summary>
public sealed partial class ParticleSystem : Renderer
{
    const float PrewarmStep = 0.1f;
    const int MostPrewarmSteps = 300;
    const int LeastCapacity = 64, MostForeseen = 1024;

    // An emitter that seems faster than this has been put somewhere else, and must not draw a line of smoke there.
    const float JumpSpeed = 200f;

    Particle[] particles = [];
    Xorshift random;
    float roundTime, noiseTime, owed;
    Vector3? lastPosition;
    Vector3 measuredVelocity;

    public int Count { get; private set; }

    /// <summary>How many usually live at a time of those that are emitted by hand. Room for them is made before a race starts.</summary>
    public int UsualCount { get; set; }
    public bool IsEmitting { get; private set; }

    /// <summary>How fast its time runs; 0 holds every particle where it is.</summary>
    public float SimulationSpeed { get; set; } = 1f;

    /// <summary>True while it emits or any of its particles lives.</summary>
    public bool IsPlaying => IsEmitting || Count > 0;

    /// <summary>The living particles, to read or to change. One whose lifetime is set to 0 is gone in the next frame.</summary>
    public Span<Particle> Particles
    {
        get
        {
            ownBounds = null;
            return particles.AsSpan(0, Count);
        }
    }

    /// <summary>The velocity that particles inherit; when none is given, that of the node.</summary>
    public Vector3? EmitterVelocity { get; set; }

    protected internal override int Order => HookOrder.Last;

    /// <summary>Starts a round of emission, unless one is running.</summary>
    public void Play()
    {
        if (IsEmitting) return;
        IsEmitting = true;
        roundTime = 0f;
        lastPosition = null;
        if (!prewarm || !loop || Count > 0) return;
        int steps = Math.Clamp(Maths.CeilToInt(duration / PrewarmStep), 1, MostPrewarmSteps);
        for (int step = 0; step < steps; step++) Simulate(duration / steps);
    }

    /// <summary>Ends the emission and lets the particles finish their lives.</summary>
    public void Stop() => IsEmitting = false;

    public void Clear()
    {
        Count = 0;
        ribbons?.Clear();
    }

    public void StopAndClear()
    {
        Stop();
        Clear();
    }

    /// <summary>Emits at once, from the shape and with the start settings, whether or not the system is playing.</summary>
    public void Emit(int count)
    {
        for (int i = Math.Min(count, maxParticles - Count); i > 0; i--) Emit(NewParticle());
    }

    /// <summary>Adds one particle, unless the system is full: <c>Emit(NewParticle() with { Position = point })</c>.</summary>
    public void Emit(in Particle particle)
    {
        if (Count >= maxParticles) return;
        if (Count == particles.Length) Array.Resize(ref particles, Math.Min(maxParticles, Math.Max(ForeseenCount, Count * 2)));
        particles[Count++] = particle with { Trail = 0 };
        ownBounds = null;
    }

    /// <summary>A particle as the shape and the start settings would make it, not yet emitted.</summary>
    public Particle NewParticle()
    {
        if (random.State == 0) random = seed == 0 ? Chance.NewSource() : new(Noise.Hash((int)seed, 0));
        (Vector3 position, Vector3 direction) = shape.Draw(ref random);
        Vector3 velocity = direction * startSpeed.At(random.Next01());
        bool inWorld = space == ParticleSpace.World;
        return new Particle
        {
            Position = inWorld ? Node.PointToWorld(position) : position * Node.Scale,
            Velocity = inWorld ? Node.Rotation * velocity + (EmitterVelocity ?? measuredVelocity) * inheritVelocity : velocity,
            Lifetime = startLifetime.At(random.Next01()),
            Size = startSize.At(random.Next01()),
            Rotation = startRotation.At(random.Next01()),
            Color = Color.Lerp(startColor, otherStartColor ?? startColor, random.Next01()),
            Seed = random.Next(),
        };
    }

    /// <summary>Lets time pass; the frame does this by itself.</summary>
    public void Simulate(float seconds)
    {
        if (seconds <= 0f) return;
        FollowEmitter(seconds);
        noiseTime += seconds;
        ownBounds = null;
        for (int i = 0; i < Count; i++) Move(ref particles[i], seconds);
        RemoveDead();
        if (IsEmitting) RunEmission(seconds);
        if (trails != null) (ribbons ??= new()).Follow(this, trails, seconds);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        if (playOnEnable) Play();
    }

    protected override void OnDisable()
    {
        StopAndClear();
        base.OnDisable();
    }

    protected override void OnLateFrame()
    {
        const float LongestFrame = 0.1f;
        Simulate(SimulationSpeed * (unscaledTime ? MathF.Min(Time.UnscaledFrame, LongestFrame) : Time.Frame));
    }

    protected internal override void Prepare()
    {
        if (particles.Length == 0) particles = new Particle[Math.Min(maxParticles, ForeseenCount)];
        MakeRoom(mesh ??= new Mesh { Name = Node.Name }, particles.Length);
    }

    /// <summary>How many are expected at a time. It may hold more.</summary>
    int ForeseenCount
    {
        get
        {
            float count = UsualCount + rate * startLifetime.max;
            foreach (ParticleBurst burst in bursts) count += burst.count;
            return (int)Math.Clamp(count, LeastCapacity, MostForeseen);
        }
    }

    internal float SizeOf(in Particle particle) => particle.Size * (sizeOverLife?.Evaluate(particle.LifeShare, 1f) ?? 1f);

    internal Color ColorOf(in Particle particle) => particle.Color * (colorOverLife?.Evaluate(particle.LifeShare) ?? Color.White);

    void FollowEmitter(float seconds)
    {
        Vector3 velocity = (Node.Position - (lastPosition ?? Node.Position)) / seconds;
        measuredVelocity = velocity.Length() < JumpSpeed ? velocity : Vector3.Zero;
        lastPosition = Node.Position;
    }

    void RunEmission(float seconds)
    {
        float round = MathF.Max(duration, 0.01f);
        float active = loop ? seconds : Maths.Clamp(round - roundTime, 0f, seconds);
        EmitByRate(active, seconds);
        for (float start = roundTime, end = roundTime + active; end > 0f; start -= round, end -= round)
        {
            foreach (ParticleBurst burst in bursts)
                if (burst.time >= start && burst.time < MathF.Min(end, round)) Emit(burst.count);
        }
        IsEmitting = loop || roundTime + seconds < round;
        roundTime = (roundTime + seconds) % round;
    }

    // Each is born where the emitter was at its moment within the frame, so a fast car leaves a trail and not a row of puffs.
    void EmitByRate(float active, float seconds)
    {
        if (!(rate > 0f)) return;
        owed += rate * active;
        for (; owed >= 1f && Count < maxParticles; owed--)
        {
            float age = MathF.Min((owed - 1f) / rate + (seconds - active), seconds);
            Particle particle = NewParticle();
            if (space == ParticleSpace.World) particle.Position -= measuredVelocity * age;
            Move(ref particle, age);
            if (particle.Age < particle.Lifetime) Emit(particle);
        }
        owed %= 1f;
    }

    void Move(ref Particle particle, float seconds)
    {
        particle.Age += seconds;
        Vector3 acceleration = gravity == 0f ? Vector3.Zero : InOwnSpace(Physics.Gravity * gravity, ParticleSpace.World);
        if (!forceOverLife.IsZero) acceleration += InOwnSpace(forceOverLife.For(particle, ParticleDraw.ForceX), forceOverLife.space);
        Vector3 velocity = particle.Velocity + acceleration * seconds;
        if (drag > 0f) velocity /= 1f + drag * velocity.Length() * seconds;
        particle.Velocity = speedLimit > 0f ? velocity.ClampLength(speedLimit) : velocity;

        particle.Drift = noise.strength == 0f ? Vector3.Zero : noise.At(particle.Position, noiseTime);
        if (!velocityOverLife.IsZero)
            particle.Drift += InOwnSpace(velocityOverLife.For(particle, ParticleDraw.VelocityX), velocityOverLife.space);
        particle.Position += particle.Motion * seconds;
        particle.Rotation += spin.For(particle, ParticleDraw.Spin) * seconds;
    }

    Vector3 InOwnSpace(Vector3 vector, ParticleSpace given) =>
        given == space ? vector : given == ParticleSpace.Local ? Node.DirectionToWorld(vector) : Node.DirectionToLocal(vector);

    // The order is kept: unsorted particles would flicker if they changed places.
    void RemoveDead()
    {
        int kept = 0;
        foreach (ref readonly Particle particle in Particles)
            if (particle.Age < particle.Lifetime) particles[kept++] = particle;
        Count = kept;
    }
}
