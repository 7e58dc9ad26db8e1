/*
 * Sets up a flock at random and leaves its motion to the shader. BuildMesh supplies quads for the
 * largest flock, and Configure picks a kind, a start, a course and a count, then hands them over
 * as four vectors that include the start time and velocity. It returns the flock's duration, or 0
 * when no kind can be picked.
 */
namespace Vantor.Rendering;

/// <summary>Flocks of birds that cross the view or circle over a valley.</summary>
public sealed class SkyBirdFlocks : SkyMomentEmitter
{
    public enum Formation { Cluster, Vee, Line, Circling }

    /// <summary>Metres, seconds and degrees; a range is given by its two ends.</summary>
    public sealed class FlockKind
    {
        public string name = "loose flock";
        public float weight = 1f;
        public Formation formation;
        public Int2 birds = new(5, 9);
        public Vector2 distance = new(450f, 800f), elevation = new(4f, 11f), speed = new(9f, 13f);
        public float sizeDegrees = 0.6f;

        /// <summary>In wing spans.</summary>
        public float spacing = 1.6f;

        public float flapHz = 3.2f, glide = 0.35f;
        public float circleRadius;
        public Vector2 duration = new(30f, 45f);
    }

    public const int MaxBirds = 16;

    static readonly ShaderId OriginId = "_FlockOrigin", VelocityId = "_FlockVelocity", ShapeId = "_FlockShape", MotionId = "_FlockMotion";

    [Authored] public FlockKind[] kinds = [new()];

    public string LastKind { get; private set; } = "";

    protected override Mesh BuildMesh() => Quads(MaxBirds, [new(-1f, -1f), new(-1f, 1f), new(1f, 1f), new(1f, -1f)]);

    protected override float Configure(PropertyBlock properties, float now, in Sight sight, int variant)
    {
        // An index outside the array means a pick by weight. PickKind gives -1 for an empty array
        // or one without a positive weight, and then no property is set.
        if (variant < 0 || variant >= kinds.Length) variant = PickKind();
        if (variant < 0) return 0f;
        var kind = kinds[variant];
        LastKind = kind.name;

        float side = Next01() < 0.5f ? -1f : 1f;
        float distance = Range(kind.distance), elevation = Range(kind.elevation) * Maths.Deg2Rad;
        float speed = Range(kind.speed), duration = Range(kind.duration);
        float azimuth, heading, climb = 0f;
        if (kind.formation == Formation.Circling)
        {
            azimuth = sight.Yaw + sight.HalfWidth * (2f * Next01() - 1f) * 0.55f;
            heading = Next01() * Maths.Tau;
        }
        else
        {
            // It starts on one side of the view and flies across it.
            azimuth = sight.Yaw - sight.HalfWidth * side * (0.15f + 0.7f * Next01());
            // A quarter turn from the direction of the start, give or take 0.45 radians (about 26
            // degrees). Side enters with the opposite sign to the line above, which sends the
            // flock back across the view.
            heading = side * Maths.Pi / 2f + azimuth + (2f * Next01() - 1f) * 0.45f;
            climb = (2f * Next01() - 1f) * 0.35f;
        }

        // Both ends count: 5 to 9 gives a span of 5, so 5 plus 0 to 4 birds. Reversed ends give a
        // span of 1 and thus the first end. The clamp keeps the count within the mesh's quads.
        int span = kind.birds.Y < kind.birds.X ? 1 : kind.birds.Y - kind.birds.X + 1;
        int count = Math.Clamp(kind.birds.X + (int)(Next01() * span), 1, MaxBirds);
        properties.Set(OriginId, new Vector4(Direction(azimuth, elevation) * distance, now));
        // Heading 0 runs along Z. Climb is added on top, so the level speed stays the same
        // whatever the climb.
        properties.Set(VelocityId, new Vector4(speed * MathF.Sin(heading), climb, speed * MathF.Cos(heading), duration));
        properties.Set(ShapeId, new Vector4(count, kind.spacing, (float)kind.formation, Next01() * 97f));
        properties.Set(MotionId, new Vector4(kind.sizeDegrees, kind.flapHz, kind.glide, kind.circleRadius));
        return duration;
    }

    int PickKind()
    {
        float total = kinds.Sum(kind => Math.Max(kind.weight, 0f));
        if (total <= 0f) return -1;
        float left = total * Next01();
        // Relies on FindIndex going in order and stopping at the first match, as the test itself
        // lowers left. With weights 1 and 3 and a draw of 0.5, left goes from 2 to 1 to -2, which
        // picks index 1. The strict comparison passes over kinds of zero weight.
        int picked = Array.FindIndex(kinds, kind => (left -= Math.Max(kind.weight, 0f)) < 0f);
        // Rounding may keep left from falling below zero; the last kind is then taken.
        return picked < 0 ? kinds.Length - 1 : picked;
    }
}
