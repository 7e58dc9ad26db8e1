using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

/// <summary>Measures what can be seen of a car: its box in the world, and its rectangle in a picture.</summary>
public static class PreviewBoundsUtility
{
    public const float PaddingUv = 0.04f;

    /// <summary>The meshes that make up the outline of a car or a part: no particles, no flares, nothing hidden.</summary>
    public static IEnumerable<MeshRenderer> Silhouette(Node root) => root.FindAllInChildren<MeshRenderer>(Search.ActiveOnly).Where(
        art => art is { Enabled: true, ForcedOff: false, IsNeverCulled: false, Mesh: not null }
            && art.Node.Name != CarUnderglowController.VisualName
            && art.Node.Parent?.Name != VehicleLightFlareManager.PhotoFlareRootName);

    /// <summary>In the world; null if nothing shows.</summary>
    public static Bounds? VisibleBounds(Node root) => VisibleBounds(root, Matrix4x4.Identity);

    public static Bounds? VisibleBounds(Node root, Matrix4x4 fromWorld)
    {
        Vector3[] corners = [.. CornersOf(root).Select(corner => Vector3.Transform(corner, fromWorld))];
        return corners.Length == 0 ? null : Bounds.Around(corners);
    }

    /// <summary>In shares of the picture; the whole of it if nothing shows.</summary>
    public static Rect Measure(Camera camera, Node? root, float paddingUv)
    {
        Rect whole = RuntimeCarPreviewService.FullCropUV;
        if (!camera.IsAlive() || !root.IsAlive()) return whole;
        Vector3[] seen = [.. CornersOf(root).Select(camera.WorldToViewport).Where(point => point.Z > camera.near)];
        if (seen.Length == 0) return whole;
        Bounds box = Bounds.Around(seen).Grown(paddingUv);
        var (min, max) = (Vector2.Max(box.Min.XY, Vector2.Zero), Vector2.Min(box.Max.XY, Vector2.One));
        return min.X < max.X && min.Y < max.Y ? Rect.FromMinMax(min, max) : whole;
    }

    public static Rect[]? MeasureGroup(Camera camera, IReadOnlyList<CarController_V2> cars, float paddingUv) =>
        cars?.Select(car => Measure(camera, car.OrNull()?.Node, paddingUv)).ToArray();

    static IEnumerable<Vector3> CornersOf(Node root) => Silhouette(root).SelectMany(static art => art.Corners);
}
