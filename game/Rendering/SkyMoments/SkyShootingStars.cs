/*
 * Rolls the look of one shooting-star moment, drawn as up to three streaks in a single mesh. The
 * base class builds that mesh when the component is enabled and calls Configure as a moment
 * begins. Configure picks a start near the view, a falling direction and the timing, writes them
 * to the renderer's property block, and returns the seconds after which the base hides it.
 */
namespace Vantor.Rendering;

/// <summary>One shooting star, or a few in a row.</summary>
public sealed class SkyShootingStars : SkyMomentEmitter
{
    public const int MaxStreaks = 3;

    const float HighestStart = 70f * Maths.Deg2Rad;

    static readonly ShaderId StartId = "_StreakStart", TravelId = "_StreakTravel", ShapeId = "_StreakShape", StaggerId = "_StreakStagger";

    // Degrees and seconds.
    [Authored] public Vector2 arcDegrees = new(9f, 16f), tailDegrees = new(5f, 9f), burnSeconds = new(0.7f, 1.2f);
    [Authored] public Vector2 descentDegrees = new(15f, 55f);

    /// <summary>Where it starts, as a share of the view's height above its middle.</summary>
    [Authored] public Vector2 viewHeight = new(0.12f, 0.4f);

    [Authored] public float minimumElevation = 10f;
    [Authored] public float extraStreakChance = 0.2f;

    protected override Mesh BuildMesh() => Quads(MaxStreaks, [new(0f, -1f), new(0f, 1f), new(1f, 1f), new(1f, -1f)]);

    protected override float Configure(PropertyBlock properties, float now, in Sight sight, int variant)
    {
        float aside = 2f * Next01() - 1f;
        float elevation = MathF.Asin(Maths.ClampSigned(sight.Forward.Y)) + sight.FieldOfView * Range(viewHeight);
        // The floor is applied last, so it wins over the ceiling. A level camera with a 60 degree
        // view and a share of 0.25 starts at 15 degrees. The ceiling keeps the start away from
        // straight up, where the cross product below would have no length.
        elevation = Math.Max(Math.Min(elevation, HighestStart), minimumElevation * Maths.Deg2Rad);
        var start = Direction(sight.Yaw + sight.HalfWidth * aside * 0.6f, elevation);

        var right = Vector3.Cross(Vector3.Up, start).Normalized();
        float along = Next01() < 0.5f ? -1f : 1f, descent = Range(descentDegrees) * Maths.Deg2Rad;
        // Both axes are at right angles to the start, so the path runs along the sky. For a start
        // along z, right is x and the second cross product is y; subtracting it makes the streak
        // fall.
        var travel = (right * (along * MathF.Cos(descent)) - Vector3.Cross(start, right) * MathF.Sin(descent)).Normalized();

        // With a chance of 0.2, this gives one streak in 80% of moments, two in 16% and three in
        // 4%.
        int count = 1;
        while (Next01() < extraStreakChance && count < MaxStreaks) count++;
        float burn = Range(burnSeconds), stagger = 0.35f + 0.9f * Next01();
        properties.Set(StartId, new Vector4(start, now));
        properties.Set(TravelId, new Vector4(travel, burn));
        properties.Set(ShapeId,
            new Vector4(Range(arcDegrees) * Maths.Deg2Rad, Range(tailDegrees) * Maths.Deg2Rad, count, Next01() * 97f));
        properties.Set(StaggerId, stagger);
        // The stagger counts only between streaks: a burn of 1 and a stagger of 1 last 1.3 seconds
        // for one streak and 4.1 for three.
        return burn * 1.2f + stagger * 1.4f * (count - 1) + 0.1f;
    }
}
