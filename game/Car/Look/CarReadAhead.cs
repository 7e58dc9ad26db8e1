using Vantor.Car.Decals;

namespace Vantor.Car.Look;

/// <summary>Does on any thread what the first car of a kind makes others wait for.</summary>
public static class CarReadAhead
{
    /// <summary>Returns what has to stay loaded for it.</summary>
    public static Asset?[] Prepare(CarDefinition model, WheelDefinition? rims)
    {
        var (car, wheel) = (model.Model, rims?.Template);
        if (wheel != null) WheelVisualApplicator.Prepare(wheel);
        foreach (CarDecalSurface surface in car?.Root.FindInChildren<CarDecalSurfaces>()?.Surfaces ?? [])
            if (surface.IsPaint) GeodesicDecalGenerator.GetSurfaceData(surface.SharedMesh, surface.Submesh);
        return [car, wheel];
    }
}
