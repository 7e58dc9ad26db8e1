using Vantor.Vehicle;
using static Vantor.Car.Look.CarVisualCustomizationApplicator;

namespace Vantor.UI.Garage;

/// <summary>Where the pins of a car's panels stand. A panel has up to two places, such as its left and its right side.</summary>
public sealed class PaintPinAnchors
{
    // What lies level is also wanted from knee height, where it is only an edge.
    const float LeastFacing = -0.05f, LeastFacingLevel = -0.25f, LevelNormal = 0.7f;

    const float BeyondCabin = 1f;    // metres behind the car's middle, as one looks at it

    readonly Place?[] placeA = new Place?[PaintElementSet.Count], placeB = new Place?[PaintElementSet.Count];

    readonly record struct Place(Vector3 Point, Vector3 Normal)
    {
        public float Facing(Vector3 eye) => Vector3.Dot(Normal, (eye - Point).NormalizedOr(Vector3.Zero));
    }

    public Vector3 CarCenter { get; private set; }

    public void Measure(CarController_V2? car)
    {
        Array.Clear(placeA);
        Array.Clear(placeB);
        if (car == null) return;
        CarCenter = car.Node.Position;
        if (FindWearBody(car.Node) is MeshRenderer { Mesh: not null } body) MeasurePanels(body);

        MeshRenderer? wing = car.Node.FindAllInChildren<MeshRenderer>().Find(
            part => part.IsRunning && IsSpoiler(part.Node, car.Node) && HasPaint(part));
        if (wing?.WorldBounds is { } box)
            placeA[(int)PaintElement.Spoiler - 1] = new Place(box.Center + Vector3.Up * box.Extents.Y, Vector3.Up);
    }

    /// <summary>The panel's place that faces the eye best, however badly; none for a panel that the car lacks.</summary>
    public Vector3? Nearer(PaintElement element, Vector3 eye) => Best(element, eye)?.Point;

    /// <summary>None while the panel is turned away or stands behind the cabin.</summary>
    public Vector3? InSight(PaintElement element, Vector3 eye)
    {
        if (Best(element, eye) is not { } place) return null;
        float behind = Vector3.Dot(CarCenter - place.Point, (eye - CarCenter).NormalizedOr(Vector3.Zero));
        bool faces = place.Facing(eye) > (place.Normal.Y > LevelNormal ? LeastFacingLevel : LeastFacing);
        return faces && behind < BeyondCabin ? place.Point : null;
    }

    Place? Best(PaintElement element, Vector3 eye)
    {
        Place? a = placeA[(int)element - 1], b = placeB[(int)element - 1];
        return a == null || b?.Facing(eye) > a.Value.Facing(eye) ? b : a;
    }

    // Each vertex of the body says which panel it belongs to, for the paint shader; so the pins stand on just what they paint.
    void MeasurePanels(MeshRenderer body)
    {
        CarCenter = body.WorldBounds.Center;
        Vector3[] points = body.Mesh!.ReadPositions(), normals = body.Mesh.ReadNormals();
        Vector4[] marks = body.Mesh.Read(VertexChannel.Uv0);
        ILookup<PaintElement, int> panels = Enumerable.Range(0, body.Mesh.SubMeshes.Length)
            .Where(slot => IsBodyColorMaterial(body.Materials.ElementAtOrDefault(slot)))
            .SelectMany(body.Mesh.ReadIndices).Distinct().ToLookup(vertex => (PaintElement)MathF.Round(marks[vertex].X));

        foreach (PaintElement element in PaintElementSet.Elements)
        {
            IEnumerable<int> vertices = panels[element];
            if (element != PaintElement.Sill)
            {
                placeA[(int)element - 1] = MiddleOf([.. vertices]);
                continue;
            }
            placeA[(int)element - 1] = MiddleOf([.. vertices.Where(vertex => points[vertex].X < 0f)]);
            placeB[(int)element - 1] = MiddleOf([.. vertices.Where(vertex => points[vertex].X > 0f)]);
        }

        // The middle of a curved panel lies inside the car, so the vertex nearest to it is taken.
        Place? MiddleOf(int[] vertices)
        {
            if (vertices.Length == 0) return null;
            Vector3 middle = Bounds.Around([.. vertices.Select(vertex => points[vertex])]).Center;
            Vector3 normal = vertices.Aggregate(Vector3.Zero, (sum, vertex) => sum + normals[vertex]).NormalizedOr(Vector3.Zero);
            int nearest = vertices.MinBy(vertex => Vector3.DistanceSquared(points[vertex], middle));
            return new Place(body.Node.PointToWorld(points[nearest]), body.Node.DirectionToWorld(normal));
        }
    }
}
