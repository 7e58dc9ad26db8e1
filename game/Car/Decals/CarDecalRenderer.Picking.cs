/*
 * Finds the surface, triangle and point that a ray meets on the car. With an edit asset set and a
 * living body, BodyRaycast asks the sculpted shape first, and TryMapBodyHit turns its answer into
 * a triangle of one of the listed surfaces. If that yields nothing, the cast falls back to the
 * factory shape of the surfaces. Either way the nearest hit wins, and the caller gets the same
 * kind of RayHit.
 */
using Vantor.BodySculpt;

namespace Vantor.Car.Decals;

// Where a ray from the camera lands on the car. A sculpted body is met as the player sees it, once the garage has brought its surface.
public sealed partial class CarDecalRenderer
{
    const float ThinnestRay = 1e-5f;

    /// <summary>Rays beside the finger's own, so that it need not be exact at an edge.</summary>
    static readonly Vector2[] BodyFanOffsets = [Vector2.Zero, Vector2.UnitX, -Vector2.UnitX, Vector2.UnitY, -Vector2.UnitY];

    EditAsset? _bodyEditing;
    SurfaceQuery? _bodyQuery;

    /// <summary>
    /// The query can outlast the body, so both are checked before each use.
    /// </summary>
    [MemberNotNullWhen(true, nameof(_bodyQuery), nameof(_body))]
    public bool BodyPickingActive => _bodyQuery != null && _body.IsAlive();

    public void SetPlacementSurface(EditAsset? asset)
    {
        if (asset == _bodyEditing) return;
        _bodyEditing = asset;
        // An asset without a rig switches body picking off, and rays then meet the factory shape.
        _bodyQuery = asset?.rig == null ? null : new SurfaceQuery(asset);
    }

    public bool Raycast(int surfaceIndex, in Ray ray, out CarDecalSurface.RayHit hit) => SphereCast(surfaceIndex, ray, radius: 0, out hit);

    /// <param name="radius">In metres, round the ray.</param>
    public bool SphereCast(int surfaceIndex, in Ray ray, float radius, out CarDecalSurface.RayHit hit)
    {
        hit = default;
        // GetSurface refuses a bad index before anything is cast. The body cast gets the whole
        // list, because surfaceIndex is a place in it.
        return GetSurface(surfaceIndex) is { } surface
            && (BodyRaycast(ray, radius, _surfaces.Surfaces, surfaceIndex, out _, out hit) || Cast(surface, ray, radius, out hit));
    }

    public bool RaycastAny(in Ray ray, out int surfaceIndex, out CarDecalSurface.RayHit hit) =>
        SphereCastAny(ray, radius: 0, _surfaces.OrNull()?.Surfaces, out surfaceIndex, out hit);

    public bool SphereCastAny(in Ray ray, float radius, out int surfaceIndex, out CarDecalSurface.RayHit hit) =>
        SphereCastAny(ray, radius, _surfaces.OrNull()?.Surfaces, out surfaceIndex, out hit);

    /// <param name="among">The surfaces to try; the answer is a place in this list.</param>
    public bool SphereCastAny(
        in Ray ray, float radius, IReadOnlyList<CarDecalSurface?>? among, out int surfaceIndex, out CarDecalSurface.RayHit hit) =>
        BodyRaycast(ray, radius, among, only: -1, out surfaceIndex, out hit) || RestCast(ray, radius, among, out surfaceIndex, out hit);

    /// <summary>Meets the factory shape.</summary>
    static bool RestCast(
        in Ray ray, float radius, IReadOnlyList<CarDecalSurface?>? among, out int surfaceIndex, out CarDecalSurface.RayHit hit)
    {
        (surfaceIndex, hit) = (-1, default);
        // With a null list the comparison is false, so the loop does not run and the answer is -1.
        for (int i = 0; i < among?.Count; i++)
        {
            if (among[i] is not { IsValid: true } surface || !Cast(surface, ray, radius, out var found)) continue;
            // At equal distance the earlier surface stays.
            if (surfaceIndex < 0 || found.Distance < hit.Distance) (surfaceIndex, hit) = (i, found);
        }
        return surfaceIndex >= 0;
    }

    static bool Cast(CarDecalSurface surface, in Ray ray, float radius, out CarDecalSurface.RayHit hit) =>
        radius > 0 ? surface.SphereCast(ray, radius, out hit) : surface.Raycast(ray, out hit);

    bool BodyRaycast(
        in Ray ray, float radius, IReadOnlyList<CarDecalSurface?>? among, int only, out int surfaceIndex, out CarDecalSurface.RayHit hit)
    {
        (surfaceIndex, hit) = (-1, default);
        if (!BodyPickingActive || among == null) return false;
        // For a steep ray the product with Up would shrink towards zero and give no usable side,
        // so Right takes its place from .9 on.
        Vector3 side = Vector3.Cross(ray.Direction, Math.Abs(ray.Direction.Y) < .9f ? Vector3.Up : Vector3.Right).NormalizedOr(Vector3.Right);
        Vector3 up = Vector3.Cross(side, ray.Direction), direction = _body.Node.VectorToLocal(ray.Direction);
        // A radius up to ThinnestRay sends the middle ray alone, a larger one all five.
        foreach (Vector2 offset in BodyFanOffsets.AsSpan(0, radius > ThinnestRay ? BodyFanOffsets.Length : 1))
        {
            // Shifted in world space, where the radius is in metres, and only then made local. A
            // radius of 0.02 puts the outer rays 2 cm from the middle one, all parallel to it.
            Vector3 origin = _body.Node.PointToLocal(ray.Origin + (side * offset.X + up * offset.Y) * radius);
            if (!_bodyQuery.Raycast(new Ray(origin, direction), _body.State, out SurfaceHit met)) continue;
            // Measured from the middle ray's origin, not from the shifted one, so that distances
            // within the fan can be compared.
            if (!TryMapBodyHit(met, among, only, ray.Origin, out int index, out var found)) continue;
            if (surfaceIndex < 0 || found.Distance < hit.Distance) (surfaceIndex, hit) = (index, found);
        }
        return surfaceIndex >= 0;
    }

    /// <summary>The same place on the unsculpted surface to which its triangle belongs.</summary>
    bool TryMapBodyHit(
        in SurfaceHit met, IReadOnlyList<CarDecalSurface?> among, int only, Vector3 from, out int surfaceIndex, out CarDecalSurface.RayHit hit)
    {
        (surfaceIndex, hit) = (-1, default);
        for (int i = 0; i < among.Count; i++)
        {
            if ((only >= 0 && i != only) || among[i] is not { IsValid: true } surface || surface.BodyPart != met.Part) continue;
            // The query counts triangles over the whole part, a surface from its own first one.
            // With an offset of 120 and 40 triangles, 130 becomes 10, while 165 becomes 45 and is
            // left to another surface.
            int triangle = met.SourceTriangle - surface.TriangleOffset;
            if (triangle < 0 || triangle >= surface.TriangleCount) continue;
            Vector3 world = _body!.Node.PointToWorld(met.Point);
            surfaceIndex = i;
            // Triangle and weights name the place on the mesh, which is what an anchor stores. The
            // points and the normal are those of the sculpted shape.
            hit = new CarDecalSurface.RayHit
            {
                TriangleIndex = triangle,
                Barycentric = met.Barycentric,
                WorldPoint = world,
                LocalPoint = surface.Transform.PointToLocal(world),
                WorldNormal = _body.Node.DirectionToWorld(met.Normal).Normalized(),
                Distance = Vector3.Distance(from, world),
            };
            return true;
        }
        return false;
    }
}
