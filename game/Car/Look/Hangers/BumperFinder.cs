using Vantor.Car.Decals;

namespace Vantor.Car.Look;

/// <summary>Finds a car's bumpers in its painted skin, since every body is different and the player can reshape it.</summary>
public static class BumperFinder
{
    public const float Depth = 0.45f, FaceMargin = 0.06f, AnchorStrip = 0.15f;    // metres
    public const float BandHeight = 0.55f, AnchorHeight = 0.34f;                   // shares of the body's and the bumper's height
    public const float FrontAnchorHeight = 0.41f;                                  // clear of the lip below
    public const int MinPoints = 100, MinSlabPoints = 8;

    // In metres. A plate in the middle would hide what hangs there, and at the rear the pipes stand farther out.
    const float AnchorGap = 0.03f, FrontAside = 0.42f, RearAside = 0.2f;

    /// <summary>The corners of every painted triangle of the body, three by three, in the reference's space.</summary>
    public static Vector3[] Collect(Node car, Node reference)
    {
        List<Vector3> corners = [];
        foreach (CarDecalSurface surface in CarDecalSurfaces.Of(car)?.Surfaces ?? [])
        {
            if (surface is not { IsValid: true, IsPaint: true, Data: { } skin }) continue;
            var shape = new BodySculptShape();
            shape.Prepare(BodySculptApplicator.Find(car), surface.BodyPart, CarDecalSurface.Version);
            Matrix4x4 toReference = surface.Transform.LocalToWorld * reference.WorldToLocal;
            Vector3[] places = Array.ConvertAll(shape.Apply(skin.Vertices), place => Vector3.Transform(place, toReference));
            corners.AddRange(Array.ConvertAll(skin.Triangles, corner => places[corner]));
        }
        return [.. corners];
    }

    /// <param name="corners">The skin, as <see cref="Collect"/> gives it.</param>
    public static bool TryMeasure(Vector3[] corners, Node reference, Node carRoot, bool front, out BumperRegion region)
    {
        region = default;
        if (corners == null || reference == null || carRoot == null) return false;
        float unit = carRoot.VectorToLocal(reference.VectorToWorld(Vector3.Right)).Length();
        Vector3[] points = [.. corners.Distinct()];
        if (unit < 0.0001f || points.Length < MinPoints) return false;

        float units = 1 / unit, sign = front ? 1 : -1;
        Bounds all = Bounds.Around(points);
        float ceiling = all.Min.Y + BandHeight * all.Size.Y;
        Vector3[] low = Array.FindAll(points, point => point.Y <= ceiling);
        float tip = low.Max(point => sign * point.Z);
        Vector3[] slab = Array.FindAll(low, point => tip - sign * point.Z <= Depth * units);
        if (slab.Length < MinSlabPoints) return false;

        Bounds spread = Bounds.Around(slab);
        Bounds box = Bounds.Around([spread.Min.WithZ(sign * (tip - Depth * units)), spread.Max.WithZ(sign * (tip + FaceMargin * units))]);
        float side = all.Center.X - (front ? FrontAside : RearAside) * units;
        float face = slab.Where(point => Math.Abs(point.X - side) <= AnchorStrip * units).Max(point => (float?)(sign * point.Z)) ?? tip;
        var anchor = new Vector3(side, spread.Min.Y + (front ? FrontAnchorHeight : AnchorHeight) * spread.Size.Y, sign * (face + AnchorGap * units));
        region = new BumperRegion(sign, box.ClosestPoint(anchor), box, units, BumperFace.Build(corners, box, sign, ceiling, units));
        return true;
    }
}
