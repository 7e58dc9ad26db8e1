using Vantor.Car.Decals;

namespace Vantor.Car;

/// <summary>What can be set on a part, in the order of the panel's buttons.</summary>
public enum FabricationField : byte { Turn, Size, Width, Length, Height, Extra, Tilt, Lift }

/// <summary>The rules by which parts are placed, changed and mirrored.</summary>
public static class FabricationEditing
{
    /// <summary>Metres round the finger's ray.</summary>
    public const float PickRadius = .02f;

    /// <summary>Metres off the surface.</summary>
    public const float MostLift = .25f;

    /// <summary>How far outside the body its other side is looked for.</summary>
    public const float MirrorProbeMetres = .6f;

    const float AuthoredLift = .002f, CentreStrip = .01f;

    /// <param name="isFull">No room for any part, however small.</param>
    public static bool HasRoom(FabricationState state, FabricationCatalog? catalog, FabricationPartDefinition? part, out bool isFull)
    {
        isFull = state.Count >= FabricationState.MaxObjects;
        return !isFull && state.Complexity(catalog) + (part?.Complexity ?? 1) <= FabricationState.MaxComplexity;
    }

    public static FabricationObject NewObject(FabricationPartDefinition part, int surface, in CarDecalSurface.RayHit hit)
    {
        FabricationObject made = Fresh(part);
        SetAnchor(ref made, surface, hit);
        return made;
    }

    /// <summary>A part that stands nowhere yet.</summary>
    public static FabricationObject Fresh(FabricationPartDefinition part) => new()
    {
        Part = part.NumericId,
        Lift = part.IsAuthored ? AuthoredLift : 0,
        Scale = 1,
        Shape = part.DefaultShape,
        Finish = part.DefaultFinish,
        Color = part.DefaultColor,
        LensColor = part.DefaultLensColor,
        Light = part.DefaultLight,
    };

    public static void SetAnchor(ref FabricationObject part, int surface, in CarDecalSurface.RayHit hit) =>
        (part.Surface, part.Triangle, part.Bary) = ((byte)surface, hit.TriangleIndex, hit.Barycentric.XY);

    public static (float Least, float Most) Range(FabricationPartDefinition? part, FabricationField field) => field switch
    {
        FabricationField.Size => part == null ? (.5f, 2) : (part.MinScale, part.MaxScale),
        >= FabricationField.Width and <= FabricationField.Extra => part == null ? (0, 1) : (part.MinShape[Axis(field)], part.MaxShape[Axis(field)]),
        FabricationField.Tilt => (-90, 90),
        FabricationField.Lift => (0, MostLift),
        _ => (-180, 180),
    };

    public static float Get(in FabricationObject part, FabricationField field) => field switch
    {
        FabricationField.Size => part.Scale,
        >= FabricationField.Width and <= FabricationField.Extra => part.Shape[Axis(field)],
        FabricationField.Tilt => part.Tilt,
        FabricationField.Lift => part.Lift,
        _ => part.Yaw,
    };

    public static void Set(ref FabricationObject part, FabricationField field, float value)
    {
        switch (field)
        {
            case FabricationField.Turn: part.Yaw = value; break;
            case FabricationField.Size: part.Scale = value; break;
            case FabricationField.Tilt: part.Tilt = value; break;
            case FabricationField.Lift: part.Lift = value; break;
            case >= FabricationField.Width and <= FabricationField.Extra: part.Shape[Axis(field)] = value; break;
        }
    }

    /// <summary>A part in the body's colour takes on a paint of its own.</summary>
    public static void Paint(ref FabricationObject part, Color colour, bool lens)
    {
        if (lens)
        {
            part.LensColor = colour;
            return;
        }
        part.Color = colour;
        if (part.Finish == FabricationFinish.BodyPaint) part.Finish = FabricationFinish.Gloss;
    }

    /// <summary>The place of a part's mirror twin, or -1.</summary>
    public static int Partner(FabricationState state, int index)
    {
        if (index < 0 || index >= state.Count || state[index].MirrorLink == 0) return -1;
        for (int i = 0; i < state.Count; i++)
        {
            if (i != index && state[i].MirrorLink == state[index].MirrorLink) return i;
        }
        return -1;
    }

    /// <summary>The lowest link that no part has; 0 when there is none left.</summary>
    public static byte FreeLink(FabricationState state)
    {
        for (int link = 1; link <= byte.MaxValue; link++)
        {
            bool isUsed = false;
            for (int i = 0; i < state.Count; i++) isUsed |= state[i].MirrorLink == link;
            if (!isUsed) return (byte)link;
        }
        return 0;
    }

    /// <summary>Gives a twin the part's looks, mirrored. It stays where it stands.</summary>
    public static void CopyToTwin(in FabricationObject part, ref FabricationObject twin)
    {
        FabricationObject before = twin;
        twin = part;
        twin.Surface = before.Surface;
        twin.Triangle = before.Triangle;
        twin.Bary = before.Bary;
        twin.MirrorLink = before.MirrorLink;
        Mirror(ref twin);
    }

    /// <summary>Finds the place across the car where a part's twin would stand. The runtime must have been rebuilt.</summary>
    public static bool TryMirrorAnchor(CarFabricationRuntime runtime, CarDecalRenderer? decals, int index, out FabricationObject twin)
    {
        twin = default;
        if (runtime == null || decals == null || index < 0 || index >= runtime.State.Count) return false;
        twin = runtime.State[index];
        Node car = runtime.Node;
        if (!runtime.TryGetObject(index, out Vector3 world, out _, out _)) return false;
        Vector3 place = car.PointToLocal(world);
        if (Math.Abs(place.X) < CentreStrip) return false;

        Vector3 normal = car.DirectionToLocal(AnchorNormal(runtime, twin));
        Vector3 outward = car.DirectionToWorld(normal.WithX(-normal.X)), across = car.PointToWorld(place.WithX(-place.X));
        var probe = new Ray(across + outward * (MirrorProbeMetres * Math.Abs(car.Scale.X)), -outward);
        if (!decals.SphereCastAny(probe, PickRadius, runtime.AnchorSurfaces, out int surface, out var hit)) return false;
        SetAnchor(ref twin, surface, hit);
        Mirror(ref twin);
        return true;
    }

    /// <summary>The way in which a part's triangle faces, on the unsculpted body.</summary>
    public static Vector3 AnchorNormal(CarFabricationRuntime runtime, in FabricationObject part)
    {
        if (runtime.AnchorSurfaces.ElementAtOrDefault(part.Surface) is not { IsValid: true, Data: { } data } surface) return Vector3.Up;
        if (part.Triangle < 0 || part.Triangle >= data.Triangles.Length / 3) return Vector3.Up;
        Vector3 At(int corner, int triangle) => data.Vertices[data.Triangles[3 * triangle + corner]];
        Vector3 a = At(0, part.Triangle), b = At(1, part.Triangle), c = At(2, part.Triangle);
        return surface.Transform.DirectionToWorld(Vector3.Cross(b - a, c - a).Normalized());
    }

    static void Mirror(ref FabricationObject part)
    {
        (part.Yaw, part.Roll) = (-part.Yaw, -part.Roll);
        part.Flags ^= FabricationObject.FlagMirrored;
    }

    static int Axis(FabricationField field) => field - FabricationField.Width;
}
