/*
 * Derives where the exhaust hangs from the car's rear left wheel and its body meshes. SeedFor
 * keeps the anchor's present pose while the owner key matches, and otherwise has Reseed compute a
 * new one. The search finds the rearmost low point of the body art, then holds it within a box
 * around the rear hub. Its result goes into the serialized fields, which PushFieldsToAnchor turns
 * into the anchor's pose.
 */
using Vantor.Vehicle;

namespace Vantor.Car.Look;

// Works out a place for the exhaust of a car whose template names none.
public sealed partial class ExhaustMount
{
    public const float DefaultPivotHeight = 0.3f;

    const int FewestBodyVertices = 100;

    /// <summary>Derives the place anew when forced to, or when it was derived for another car.</summary>
    public void SeedFor(string ownerKey, bool force)
    {
        // Comes before Reseed, which marks the space as current and would make this return early,
        // with no repair to report.
        RepairAnchorSpace(FindAnchor());
        if (force || !seeded || seededFor != ownerKey)
        {
            Reseed();
            // A failed derivation leaves the old key, and seeded false, so the next call tries
            // again.
            if (seeded) seededFor = ownerKey;
        }
        else if (FindAnchor() is { } anchor)
        {
            Adopt(anchor);
        }
    }

    public void Reseed()
    {
        (seeded, anchorSpace) = (false, CurrentAnchorSpace);
        // Does nothing while seeded is set, hence the reset above.
        EnsureSeeded();
        PushFieldsToAnchor();
    }

    /// <summary>The rear left hub in the car's space, and that wheel's radius, whatever stance the car is in.</summary>
    internal static (Vector3 Hub, float Radius)? RearWheelOf(CarController_V2? car)
    {
        if (car?.RearLeftWheel is not { } wheel) return null;
        Vector3 hub = wheel.Anchor.Position;
        // The stance's rest position is in the space of the anchor's parent, so it goes through
        // world space.
        if (car.Node.Get<CarVisualStanceState>()?.TryGetWheelPose(wheel, out Vector3 rest, out _, out _, out _) == true)
            hub = wheel.Anchor.Parent!.PointToWorld(rest);
        return (car.Node.PointToLocal(hub), CarWheelFitment.ModelledRadius(car, wheel));
    }

    void EnsureSeeded()
    {
        if (seeded) return;
        if (TryComputeRearCenter(out Vector3 centre))
        {
            (localPosition, localEulerAngles, seeded) = (centre, Vector3.Zero, true);
            return;
        }
        Log.Warning($"[ExhaustMount] {Node.Name}: no body meshes found to derive the rear anchor from: the exhaust will sit at the car "
            + "origin until the mount is authored or the car is dressed while its meshes exist.");
    }

    bool TryComputeRearCenter(out Vector3 centre)
    {
        var wheel = RearWheelOf(Node.Get<CarController_V2>());
        float? ground = wheel?.Hub.Y - wheel?.Radius;
        Vector3[] body = CollectBodyArtVertices();
        bool hasBody = body.Length >= FewestBodyVertices;
        centre = hasBody ? MiddleOfTail(body, ground) : Vector3.Zero;
        if (wheel is not var (hub, _) || ground is not { } road) return hasBody;

        if (!hasBody) centre = new Vector3(0, road + DefaultPivotHeight, hub.Z - 0.9f);
        // With the hub at Z -1.3, Z stays between -2.9 and -1.1; without a body the guess is -2.2.
        centre = Vector3.Clamp(centre, new Vector3(-0.5f, road + 0.12f, hub.Z - 1.6f), new Vector3(0.5f, road + 0.55f, hub.Z + 0.2f));
        return true;
    }

    static Vector3 MiddleOfTail(Vector3[] body, float? ground)
    {
        Bounds box = Bounds.Around(body);
        float baseLine = ground ?? box.Min.Y, strip = 0.6f * Math.Max(box.Extents.X, 0.2f);
        // The rear is towards negative Z. Only points 0.12 to 0.5 m above the ground count, so a
        // high wing cannot set the tail; if none qualify, Min gives null and the whole box
        // decides.
        float tail = body.Where(point => point.Y - baseLine is >= 0.12f and <= 0.5f && Math.Abs(point.X - box.Center.X) <= strip)
            .Min(point => (float?)point.Z) ?? box.Min.Z;
        return new Vector3(box.Center.X, baseLine + DefaultPivotHeight, tail + 0.02f);
    }

    Vector3[] CollectBodyArtVertices()
    {
        // Tips already hung would otherwise push the tail further back.
        static bool IsBodyArt(MeshRenderer art) =>
            art is { Enabled: true, Mesh: not null } && art.Node.FindInParents<ExhaustTipSet>() == null
            && !art.Node.Name.Contains("glow", StringComparison.OrdinalIgnoreCase)
            && !art.Node.Name.Contains("shadow", StringComparison.OrdinalIgnoreCase);

        var renderers = Node.FindInChildren<BodyController>()?.Node.FindAllInChildren<MeshRenderer>(Search.ActiveOnly) ?? [];
        return [.. renderers.Where(IsBodyArt)
            .SelectMany(art => art.Mesh!.ReadPositions().Select(vertex => Node.PointToLocal(art.Node.PointToWorld(vertex))))];
    }
}
