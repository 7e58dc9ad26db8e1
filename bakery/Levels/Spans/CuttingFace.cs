/*
 * Turns a face style and a node's fields into the treatment, height and run of a cutting, and
 * describes one row of the resulting slope. Treatment comes first: RunShare, Kind and Covers take
 * its index and check only for a negative one, so it must stem from the same style. WantHeight
 * picks a height, and Run makes a horizontal depth of height and share. A Face derives its
 * directions from foot and crest on each call.
 */
namespace Vantor.Bakery.Levels;

/// <summary>The rules for the slope above a road that is cut into a hill: its treatment, its height and how far it leans back.</summary>
public static class CuttingFace
{
    public const float PlainRunShare = 0.5f, MinRun = 0.5f, MinHeight = 0.01f, CoveredSeat = 0.05f;

    /// <summary>Roadside that stays free behind a face.</summary>
    public const float BandMargin = 1.5f;

    /// <summary>One row of a face, from its foot to its crest.</summary>
    public struct Face
    {
        public bool exists;
        public int side;
        public float along;
        public Vector3 foot, crest, outward, forward;
        public float height, fullHeight, run, weight;
        public int treatment;
        public FaceKind kind;
        public bool covers, onWall, clamped;

        public readonly float SlopeLength => Vector3.Distance(crest, foot);

        /// <summary>
        /// Straight up where foot and crest coincide, as there is no slope to divide by.
        /// </summary>
        public readonly Vector3 Up => SlopeLength > 0.00001f ? (crest - foot) / SlopeLength : Vector3.UnitY;

        public readonly Vector3 Normal
        {
            get
            {
                // The side decides the sign for an upright face, whose normal has no Y for the
                // flip below to go by.
                Vector3 normal = Vector3.Cross(Up, side < 0 ? forward : -forward);
                if (normal.LengthSquared() <= 1e-8f) return Vector3.UnitY;
                return Vector3.Normalize(normal.Y < 0f ? -normal : normal);
            }
        }

        public readonly Vector3 AtSlope(float s) => foot + Up * s;

        /// <summary>
        /// Signed: positive on the side that the normal points to.
        /// </summary>
        public readonly float Distance(Vector3 p) => Vector3.Dot(p - foot, Normal);

        public static Face Lerp(in Face a, in Face b, float t)
        {
            t = Math.Clamp(t, 0f, 1f);
            // What can't be blended, such as side, treatment and kind, comes whole from the nearer
            // row, and from b at exactly 0.5.
            return (t < 0.5f ? a : b) with
            {
                exists = a.exists && b.exists,
                along = float.Lerp(a.along, b.along, t),
                foot = Vector3.Lerp(a.foot, b.foot, t),
                crest = Vector3.Lerp(a.crest, b.crest, t),
                outward = Vector3.Lerp(a.outward, b.outward, t).Normalized(),
                forward = Vector3.Lerp(a.forward, b.forward, t).Normalized(),
                height = float.Lerp(a.height, b.height, t),
                fullHeight = float.Lerp(a.fullHeight, b.fullHeight, t),
                run = float.Lerp(a.run, b.run, t),
                weight = float.Lerp(a.weight, b.weight, t),
            };
        }
    }

    /// <summary>The index of the treatment that a node's face field (1-based, 0 for the default) names; -1 for none.</summary>
    public static int Treatment(FaceStyle style, int field)
    {
        if (style?.treatments == null) return -1;
        // Field 3 names index 2; 0 or less takes the default, and an index outside the array ends
        // as -1.
        int index = field > 0 ? field - 1 : style.defaultTreatment;
        return index >= 0 && index < style.treatments.Length ? index : -1;
    }

    /// <summary>
    /// A share of 0.01 or less counts as not set.
    /// </summary>
    public static float RunShare(FaceStyle style, int treatment) =>
        treatment >= 0 && style.treatments[treatment].runShare > 0.01f ? style.treatments[treatment].runShare : PlainRunShare;

    public static FaceKind Kind(FaceStyle style, int treatment) => treatment < 0 ? FaceKind.Plain : style.treatments[treatment].kind;

    public static bool Covers(FaceStyle style, int treatment) => treatment >= 0 && Covers(style.treatments[treatment]);

    public static bool Covers(FaceTreatment t) =>
        t.covers && (t.kind == FaceKind.Concrete || (t.kind == FaceKind.Frame && t.infill != null));

    /// <summary>
    /// The face's own height wins, even on a wall; without one, a face on a wall gets 0, and only
    /// then do the wall heights count.
    /// </summary>
    public static float WantHeight(bool onWall, float faceHeight, float wallHeight, float styleWallHeight)
    {
        if (faceHeight > MinHeight) return faceHeight;
        if (onWall) return 0f;
        return wallHeight > MinHeight ? wallHeight : styleWallHeight;
    }

    /// <summary>
    /// At a share of 0.5, a height of 4 runs 2 m back, while 0.6 would give 0.3 and is raised to
    /// 0.5.
    /// </summary>
    public static float Run(float height, float runShare) => MathF.Max(MinRun, height * runShare);
}
