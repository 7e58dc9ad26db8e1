namespace Vantor.Car.Decals;

/// <summary>The skin of one car on which stickers, exhaust openings, hangers and plates are placed.</summary>
public sealed class CarDecalSurfaces : Component
{
    /// <summary>Their order is what placements refer to.</summary>
    [Authored] public List<CarDecalSurface> Surfaces = [];

    public bool HasAnyValidSurface => Surfaces.Exists(surface => surface is { IsValid: true });

    /// <summary>The car's surfaces, or null if nothing sticks to it.</summary>
    public static CarDecalSurfaces? Of(Node? car) =>
        car.OrNull()?.FindInChildren<CarDecalSurfaces>() is { HasAnyValidSurface: true } surfaces ? surfaces : null;

    /// <summary>A box round all surfaces in this node's own space, so that it is the same however the car stands.</summary>
    public bool TryGetBounds(out Bounds box)
    {
        box = default;
        bool found = false;
        foreach (var surface in Surfaces)
        {
            if (surface is not { IsValid: true } || surface.Data is not { } data) continue;
            for (int i = 0; i < 8; i++)
            {
                Vector3 corner = Node.PointToLocal(surface.Transform.PointToWorld(data.RestBounds.Corner(i)));
                if (found) box.Encapsulate(corner);
                else (box, found) = (new Bounds(corner, Vector3.Zero), true);
            }
        }
        return found;
    }
}
