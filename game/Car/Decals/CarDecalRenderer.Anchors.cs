namespace Vantor.Car.Decals;

// Where on the car a sticker is fixed, and how large it comes out.
public sealed partial class CarDecalRenderer
{
    const float SamePlaceSquared = 1e-8f;

    /// <summary>Metres round a ray that slips between two panels. A sticker there would be lost with the next start.</summary>
    const float SeamReach = 0.02f;

    /// <summary>Metres by which a panel may have moved since the sticker was put there.</summary>
    const float SamePanel = 0.03f;

    /// <summary>How far up the faces of a bonnet or a roof look at least.</summary>
    const float FlatPanel = 0.7f;

    /// <summary>Degrees by which a ledge may turn what slides over it.</summary>
    const float LedgeTurn = 15;

    /// <summary>Fixes a placement to the point that a cast has met, on this car and on any other version of it.</summary>
    public void SetPortableAnchor(DecalPlacement placement, int surfaceIndex, in CarDecalSurface.RayHit hit)
    {
        if (placement == null) return;
        (placement.SurfaceIndex, placement.TriangleIndex, placement.Barycentric) = (surfaceIndex, hit.TriangleIndex, hit.Barycentric);
        SetDirection(placement);
    }

    /// <summary>
    /// Slides a placement over its surface. On the car's sides artwork keeps its turn, and so stands upright. On a bonnet or a roof any
    /// small slope has another way up: there it keeps its direction, as vinyl does.
    /// </summary>
    /// <param name="turn">How far the player has turned it from upright.</param>
    /// <param name="right">The way to the artwork's right, from step to step; nothing at first.</param>
    public void SlideAnchor(DecalPlacement placement, in CarDecalSurface.RayHit hit, float turn, ref Vector3 right)
    {
        Vector3 before = FaceOf(placement);
        if (right == default) right = RightOn(before, placement.RotationDegrees);
        SetPortableAnchor(placement, placement.SurfaceIndex, hit);
        Vector3 face = FaceOf(placement);
        right = Turn.FromTo(before, face) * right;
        placement.RotationDegrees = face.Y < FlatPanel ? turn : TurnOn(face, right);

        // Back over an edge it lies as before. A ledge on the way leaves no trace.
        Vector3 shown = RightOn(face, placement.RotationDegrees);
        if (shown.Angle(right) < LedgeTurn) right = shown;
    }

    /// <summary>The turn at which artwork stands upright: none on the car's sides, and straight to the car on a bonnet or a roof.</summary>
    /// <param name="right">The right of whoever looks at it, in the world.</param>
    public float UprightTurn(DecalPlacement placement, Vector3 right)
    {
        if (FaceOf(placement) is not { Y: >= FlatPanel } face || GetSurface(placement.SurfaceIndex) is not { } surface) return 0;
        Vector3 across = surface.Transform.DirectionToLocal(right);
        return TurnOn(face, Math.Abs(across.X) > Math.Abs(across.Z) ? new(across.X, 0, 0) : new(0, 0, across.Z));
    }

    static Vector3 RightOn(Vector3 face, float turn) => Turn.About(face, turn) * GeodesicDecalGenerator.GeneratorZeroTangent(face);

    static float TurnOn(Vector3 face, Vector3 right) =>
        Maths.Repeat(GeodesicDecalGenerator.GeneratorZeroTangent(face).SignedAngle(right.ProjectOnPlane(face), face), 360);

    /// <summary>The sticker whose middle is nearest to a point of the surface, among those that reach it; -1 for none.</summary>
    public int PickPlacement(int surfaceIndex, Vector3 localPoint)
    {
        var (best, nearest) = (-1, float.MaxValue);
        for (int i = 0; i < Count; i++)
        {
            if (placements[i].SurfaceIndex != surfaceIndex) continue;
            float distance = Vector3.Distance(AnchorLocalPoint(placements[i]), localPoint);
            if (distance <= Math.Max(placements[i].Width, placements[i].Height) / 2 && distance < nearest) (best, nearest) = (i, distance);
        }
        return best;
    }

    public bool TryGetPlacementWorldAnchor(int index, out Vector3 point)
    {
        point = default;
        if (PlacementAt(index) is not { } placement || GetSurface(placement.SurfaceIndex)?.Transform is not { } node) return false;
        point = node.PointToWorld(AnchorLocalPoint(placement));
        return true;
    }

    /// <summary>Where its middle is seen, on the body as it has been sculpted.</summary>
    public Vector3 AnchorLocalPoint(DecalPlacement placement) =>
        placement == null ? default : AnchorOn(placement, ShapeFor(placement.SurfaceIndex));

    Vector3 AnchorOn(DecalPlacement placement, GeodesicDecalGenerator.ShapedSurface? shape)
    {
        var (a, b, c) = CornersOf(placement, shape);
        float sum = Vector3.Dot(placement.Barycentric, Vector3.One);
        Vector3 weights = sum < 1e-5f ? Vector3.UnitX : placement.Barycentric / sum;
        return a * weights.X + b * weights.Y + c * weights.Z;
    }

    Vector3 FaceOf(DecalPlacement placement)
    {
        var (a, b, c) = CornersOf(placement, ShapeFor(placement.SurfaceIndex));
        return Vector3.Cross(b - a, c - a).NormalizedOr(Vector3.Up);
    }

    (Vector3 A, Vector3 B, Vector3 C) CornersOf(DecalPlacement placement, GeodesicDecalGenerator.ShapedSurface? shape)
    {
        if (GetSurface(placement.SurfaceIndex)?.Data is not { Triangles.Length: >= 3 } data) return default;
        int first = 3 * Math.Clamp(placement.TriangleIndex, 0, data.Triangles.Length / 3 - 1);
        Vector3 Corner(int corner) => shape == null ? data.Vertices[corner] : shape.WeldPos[data.Weld[corner]];
        return (Corner(data.Triangles[first]), Corner(data.Triangles[first + 1]), Corner(data.Triangles[first + 2]));
    }

    public CarDecalSurface? GetSurface(int index) =>
        index >= 0 && index < SurfaceCount && _surfaces.Surfaces[index] is { IsValid: true } surface ? surface : null;

    public string SurfaceLabel(int index) => GetSurface(index)?.Label.OrIfEmpty(null) ?? $"#{index}";

    public bool IsPaintSurface(int index) => GetSurface(index)?.IsPaint == true;

    /// <summary>The longest side of its mesh, in the mesh's units.</summary>
    public float SurfaceSize(int index) => GetSurface(index)?.Data?.RestBounds.Size.Largest ?? 1;

    public float SurfaceWorldSize(int index) => SurfaceSize(index) * Math.Abs(GetSurface(index)?.Transform.Scale.X ?? 1);

    bool ResolveAnchor(DecalPlacement placement)
    {
        if (placement == null || !_surfaces.IsAlive()) return false;
        bool hadDirection = placement.HasDirection;
        if (hadDirection && !placement.HasAnchor && !TryFindAnchor(placement)) return false;
        if (GetSurface(placement.SurfaceIndex) == null || !placement.HasAnchor) return false;
        if (!hadDirection) SetDirection(placement);
        if (placement.SizeFraction <= 0)
            placement.SizeFraction = Math.Max(placement.Width, placement.Height) / Math.Max(SurfaceSize(placement.SurfaceIndex), 1e-4f);
        return true;
    }

    /// <summary>Looks from outside the car towards its middle, at its factory shape.</summary>
    bool TryFindAnchor(DecalPlacement placement)
    {
        if (!_surfaces.TryGetBounds(out Bounds box)) return false;
        Vector3 outwards = placement.AnchorDirection.Normalized() * box.Extents.Length();
        Vector3 direction = _surfaces.Node.DirectionToWorld(outwards).Normalized();
        Vector3 noted = _surfaces.Node.PointToWorld(box.Center + outwards * placement.AnchorReach);
        var ray = new Ray(_surfaces.Node.PointToWorld(box.Center + 2.5f * outwards), -direction);

        // A wing or a lip may stand in front of the panel that the player chose.
        (int index, CarDecalSurface.RayHit hit) = (-1, default);
        bool Meets(in Ray ray, float radius = 0) => RestCast(ray, radius, _surfaces.Surfaces, out index, out hit);
        bool found = placement.AnchorReach is > 0 and < 2 && Meets(new Ray(noted + direction * SamePanel, -direction))
            && Vector3.Distance(hit.WorldPoint, noted) < SamePanel;
        if (!found && !Meets(ray) && !Meets(ray, SeamReach)) return false;
        (placement.SurfaceIndex, placement.TriangleIndex, placement.Barycentric) = (index, hit.TriangleIndex, hit.Barycentric);
        return true;
    }

    /// <summary>Notes its place on the factory shape, where it is looked up again whatever the player has made of the body.</summary>
    void SetDirection(DecalPlacement placement)
    {
        if (GetSurface(placement.SurfaceIndex) is not { } surface || !_surfaces.TryGetBounds(out Bounds box)) return;
        Vector3 outwards = _surfaces.Node.PointToLocal(surface.Transform.PointToWorld(AnchorOn(placement, shape: null))) - box.Center;
        if (outwards.LengthSquared() < SamePlaceSquared) return;
        placement.AnchorDirection = outwards.Normalized();
        placement.AnchorReach = outwards.Length() / box.Extents.Length();
    }

    void ApplyPortableSize(DecalPlacement placement)
    {
        if (placement.SizeFraction <= 0) return;
        Vector2 size = StickerSize(
            ContentRegistry.GetStickerById(placement.StickerId), placement.Text, placement.SizeFraction * SurfaceSize(placement.SurfaceIndex));
        (placement.Width, placement.Height) = (size.X, size.Y);
    }

    /// <summary>A sticker's sides when the longer one has this length.</summary>
    public static Vector2 StickerSize(StickerDefinition? sticker, string? text, float longer)
    {
        float aspect = sticker == null ? 1
            : sticker.IsText ? TextStickerArtwork.Aspect(sticker, text)
            : sticker.Texture is { Width: >= 1, Height: >= 1 } artwork ? (float)artwork.Width / artwork.Height : 1;
        return longer * new Vector2(Math.Min(aspect, 1), 1 / Math.Max(aspect, 1));
    }
}
