/*
 * Burns pairs of spark fountains at both road edges for a short time after Light is called. Light
 * works out the mouths and enables the component; OnFrame then emits particles from each mouth
 * whose time has come, and disables the component once the last pair is spent. PutOut ends the
 * show early and clears what is in the air.
 */
using Vantor.Car.Effects;
using Vantor.Track;

namespace Vantor.Race;

/// <summary>Fountains of sparks along the road behind the finish, one pair after the other, for whoever has won.</summary>
public sealed class FinishFountains : Component
{
    const int Pairs = 5;
    const float FirstAfterLine = 14f, Apart = 15f, InsideEdge = 0.25f;    // metres
    const float NextAfter = 0.09f, BurnSeconds = 1.1f, SparksASecond = 260f, GlowsASecond = 16f;

    static readonly Color Gold = new(1f, 0.72f, 0.2f), Pale = new(1f, 0.95f, 0.8f);

    /// <summary>
    /// Place lies on the road surface; Start is the age in seconds at which that mouth begins to
    /// burn.
    /// </summary>
    readonly List<(Vector3 Place, float Start)> mouths = [];
    ParticleSystem sparks, glow;
    float age, owed, glowOwed;

    public void Light(RaceTrack road, float finish)
    {
        // Clears the mouths of an earlier show, which would otherwise burn again beside the new
        // ones.
        PutOut();
        for (int pair = 0; pair < Pairs; pair++)
        {
            // The pairs stand 14, 29, 44, 59 and 74 metres past the finish. Where the road has no
            // such point, the remaining pairs are left out.
            float distance = road.AdvanceRaceDistance(finish, FirstAfterLine + pair * Apart);
            if (!road.GetPointAtDistance(distance, out Vector3 middle, out _, out Vector3 right)) break;
            road.GetHalfWidthsAtDistance(distance, out float left, out float rightWidth);
            // Sides are signed offsets from the middle: widths of 5 m left and 6 m right give
            // -4.75 and 5.75.
            foreach (float side in (float[])[InsideEdge - left, rightWidth - InsideEdge])
                mouths.Add((middle + right.Normalized() * side + Vector3.Up * road.GetSurfaceRiseAtDistance(distance, side), pair * NextAfter));
        }
        (age, owed, Enabled) = (0f, 0f, true);
    }

    public void PutOut()
    {
        mouths.Clear();
        sparks.OrNull()?.StopAndClear();
        glow.OrNull()?.StopAndClear();
        Enabled = false;
    }

    protected override void OnCreate()
    {
        // Ten mouths throw about 286 sparks each, 2860 in all, which stays below the limit of
        // 3000.
        sparks = new Node("Sparks", Node).Add(new ParticleSystem
        {
            loop = false, maxParticles = 3000, gravity = 1f, drag = 0.04f, Material = SparkMaterials.Sparks,
            facing = ParticleFacing.Stretched, stretchBySpeed = 0.04f, stretchBySize = 2f,
            colorOverLife = new([new(Color.White, 0f), new(new(1f, 0.6f, 0.25f), 1f)], [new(1f, 0f), new(1f, 0.6f), new(0f, 1f)]),
        });
        glow = new Node("Glow", Node).Add(new ParticleSystem
        {
            loop = false, maxParticles = 40, Material = SparkMaterials.Sparks,
            colorOverLife = new([new(Color.White, 0f), new(Color.White, 1f)], [new(0f, 0f), new(1f, 0.4f), new(0f, 1f)]),
        });
        // Keeps OnFrame idle until Light has filled the mouths.
        Enabled = false;
    }

    protected override void OnFrame()
    {
        age += Time.Frame;
        // The fraction left over is carried to the next frame, so the rate does not hang on the
        // frame rate: 0.016 seconds owe 4.16 sparks a mouth, four now and 0.16 later.
        for (owed += SparksASecond * Time.Frame; owed >= 1f; owed--) FromEach(Throw);
        for (glowOwed += GlowsASecond * Time.Frame; glowOwed >= 1f; glowOwed--) FromEach(Shine);
        // Falls due at 1.55 seconds, after the last pair has ended at 1.46. Sparks already thrown
        // are not cleared here.
        if (age > Pairs * NextAfter + BurnSeconds) Enabled = false;
    }

    void FromEach(Action<Vector3> burn)
    {
        // The third pair, for example, burns from 0.18 to 1.28 seconds.
        foreach (var (place, start) in mouths)
            if (age >= start && age < start + BurnSeconds) burn(place);
    }

    void Shine(Vector3 place) => glow.Emit(glow.NewParticle() with
    {
        Position = place + Vector3.Up * 0.6f,
        Velocity = Vector3.Zero,
        Color = Gold.WithAlpha(0.5f),
        Lifetime = 0.15f,
        Size = Chance.Range(0.9f, 1.2f),
    });

    void Throw(Vector3 place) => sparks.Emit(sparks.NewParticle() with
    {
        Position = place,
        Velocity = Vector3.Up * Chance.Range(3f, 12f) + Chance.InsideSphere() * 1.2f,
        Color = Color.Lerp(Gold, Pale, Chance.Value),
        Lifetime = Chance.Range(0.5f, 1.1f),
        Size = Chance.Range(0.035f, 0.06f),
    });
}
