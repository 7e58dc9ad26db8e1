/*
 * Turns a world-space hit into an offset, yaw and pitch for a plate, or into the reason for
 * refusing it. TryPlace judges and clamps the hit in the body's space, then builds the pose in the
 * space of the plate's parent, where LicensePlateView.ApplyPose adds the offset to the authored
 * position. Nothing is moved here.
 */
namespace Vantor.Car.Look;

/// <summary>Turns a touch on the front bumper into a pose in which the plate lies flush on it.</summary>
public static class LicensePlatePlacement
{
    public enum Refusal { None, NoBumper, WrongFacing, OnTop, OffBumper }

    public const float FacingThreshold = 0.55f, MaxUpward = 0.5f, TurnStep = 0.5f;

    public static float Round(float degrees) => MathF.Round(degrees / TurnStep) * TurnStep;

    public static bool TryPlace(
        LicensePlateView plate, CarHangerMounts? mounts, Vector3 worldPoint, Vector3 worldNormal, out LicensePlatePose pose,
        out Refusal refusal)
    {
        (pose, refusal) = (default, Refusal.NoBumper);
        if (plate?.Node.Parent is not { } parent || mounts?.EnsureDerived() != true || mounts.FrontMount?.Parent is not { } body)
            return false;

        var region = mounts.RegionFor(HangerMountPosition.Front);
        Vector3 point = body.PointToLocal(worldPoint), normal = body.DirectionToLocal(worldNormal).NormalizedOr(region.Outward);
        float halfWidth = body.VectorToLocal(parent.VectorToWorld(Vector3.Right)).Length() * plate.HalfWidth;
        refusal = Judge(region, point, normal, halfWidth);
        if (refusal != Refusal.None) return false;

        // Judge has already refused a plate too wide for the box. Between -0.8 and 0.8, a half
        // width of 0.25 moves a hit at 0.7 to 0.55, so the depth of the face must be read anew
        // there.
        float x = Maths.Clamp(point.X, region.Box.Min.X + halfWidth, region.Box.Max.X - halfWidth);
        if (!Maths.Approximately(x, point.X) && region.Face.TrySurfaceZ(point.WithX(x), out float z)) point.Z = z;
        Vector3 onSurface = parent.PointToLocal(body.PointToWorld(point.WithX(x)));
        Vector3 facing = parent.DirectionToLocal(body.DirectionToWorld(normal));

        var turn = new LicensePlatePose(
            Vector3.Zero, Round(Turn.Heading(facing)), Round(-MathF.Asin(Maths.ClampSigned(facing.Y)) * Maths.Rad2Deg));
        // Backs off along the rounded turn, not the raw normal, since that is the way the plate
        // will face.
        Vector3 place = onSurface + LicensePlateView.Turn(turn).Forward * (plate.BackDepth + plate.SurfaceGapUnits);
        pose = new LicensePlatePose(place - plate.AuthoredPosition, turn.Yaw, turn.Pitch);
        return true;
    }

    static Refusal Judge(BumperRegion region, Vector3 point, Vector3 normal, float halfWidth)
    {
        // The order decides which reason is given when several hold.
        if (normal.Y > MaxUpward) return Refusal.OnTop;
        if (Vector3.Dot(normal, region.Outward) < FacingThreshold) return Refusal.WrongFacing;
        return region.Contains(point) && halfWidth <= region.Box.Extents.X ? Refusal.None : Refusal.OffBumper;
    }
}
