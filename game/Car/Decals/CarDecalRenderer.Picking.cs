namespace Vantor.Car.Decals;

// Where a ray from the camera lands on the car.
public sealed partial class CarDecalRenderer
{
    // Awaits SurfaceQuery: cast against the sculpted body first, where the garage has handed over its editing asset

    public bool Raycast(int surfaceIndex, in Ray ray, out CarDecalSurface.RayHit hit)
    {
        hit = default;
        return GetSurface(surfaceIndex)?.Raycast(ray, out hit) == true;
    }

    /// <param name="radius">In metres, round the ray.</param>
    public bool SphereCast(int surfaceIndex, in Ray ray, float radius, out CarDecalSurface.RayHit hit)
    {
        hit = default;
        return GetSurface(surfaceIndex)?.SphereCast(ray, radius, out hit) == true;
    }

    public bool RaycastAny(in Ray ray, out int surfaceIndex, out CarDecalSurface.RayHit hit) =>
        SphereCastAny(ray, radius: 0, surfaces.OrNull()?.Surfaces, out surfaceIndex, out hit);

    public bool SphereCastAny(in Ray ray, float radius, out int surfaceIndex, out CarDecalSurface.RayHit hit) =>
        SphereCastAny(ray, radius, surfaces.OrNull()?.Surfaces, out surfaceIndex, out hit);

    /// <param name="among">The surfaces to try; the answer is a place in this list.</param>
    public bool SphereCastAny(
        in Ray ray, float radius, IReadOnlyList<CarDecalSurface> among, out int surfaceIndex, out CarDecalSurface.RayHit hit)
    {
        (surfaceIndex, hit) = (-1, default);
        for (int i = 0; i < (among?.Count ?? 0); i++)
        {
            if (among[i] is not { IsValid: true } surface) continue;
            bool isHit = radius > 0 ? surface.SphereCast(ray, radius, out var found) : surface.Raycast(ray, out found);
            if (isHit && (surfaceIndex < 0 || found.Distance < hit.Distance)) (surfaceIndex, hit) = (i, found);
        }
        return surfaceIndex >= 0;
    }
}
