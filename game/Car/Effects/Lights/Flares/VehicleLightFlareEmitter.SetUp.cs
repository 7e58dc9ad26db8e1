/*
 * Finds or creates the emitter for a lamp kind on a node and gives it its source of flares: glow
 * views, anchors or fabricated arrays. Each route starts with Prepare, which loads the settings
 * and resets views, anchors and ownership, and then fills in its own source. The calls can be
 * repeated, since OfKind reuses the emitter that is already there.
 */
using Vantor.Car.Look;

namespace Vantor.Car.Effects;

// Three owners make flares: the light controller from its glow views, the lamp glows from anchors, the workshop from its own lamps.
public sealed partial class VehicleLightFlareEmitter
{
    public static void EnsureFor(CarLightController controller)
    {
        if (controller.OrNull()?.Profile == null) return;
        EnsureForLocation(controller, LampKind.Headlight);
        EnsureForLocation(controller, LampKind.RearLight);
    }

    /// <summary>A car with a light profile keeps the flares of that; any other gets one at each anchor beside the lamp meshes.</summary>
    public static VehicleLightFlareEmitter Ensure(Node host, LampKind kind, IEnumerable<MeshRenderer> lamps, Color lampTint)
    {
        if (VehicleRoot(host).FindInChildren<CarLightController>() is { Profile: not null } controller)
        {
            // This sets up both kinds, so the one asked for only has to be looked up.
            EnsureFor(controller);
            return OfKind(controller.Node, kind);
        }

        var emitter = Prepare(host, kind);
        string group = emitter.IsHeadlight ? "HeadLightAnchors" : "RearLightAnchors";
        // A group beside the lamp is preferred to one found anywhere under the root. Lamps often
        // share a group, and without Distinct its anchors would give a flare for each lamp.
        Node[] anchors = [.. lamps.Where(lamp => lamp.IsAlive())
            .Select(lamp => lamp.Node.Parent?.Find(group) ?? lamp.Node.Root.FindDescendant(group))
            .SelectMany(found => found?.Children.ToArray() ?? [])
            .Distinct()];
        // The widest gap between two anchors, or 0 with fewer than two, which leads to the
        // smallest size below.
        float apart = anchors.SelectMany(_ => anchors, (a, b) => Vector3.Distance(a.Position, b.Position)).DefaultIfEmpty().Max();
        // CarScale needs the facingReference that Prepare has set. WorldSize multiplies by the
        // scale again, so it must be taken out here.
        apart /= emitter.CarScale;
        // Headlights 1.6 apart get 2.64, and rear lamps as far apart get 2.16.
        emitter.worldSize = emitter.IsHeadlight ? Maths.Clamp(apart * 1.65f, 2.2f, 3.6f) : Maths.Clamp(apart * 1.35f, 1.55f, 2.8f);
        (emitter.anchors, emitter.tint) = (anchors, lampTint);
        return emitter;
    }

    /// <summary>The arrays are kept, not copied.</summary>
    public static VehicleLightFlareEmitter EnsureFabricated(
        Node host, LampKind kind, Vector3[] points, Vector3[] directions, Color[] colors, float[] radii, float[] levels, int count)
    {
        var emitter = Prepare(host, kind);
        emitter.fabricated = new FabricatedLamps(points, directions, colors, radii, levels, Math.Max(count, 0));
        return emitter;
    }

    static void EnsureForLocation(CarLightController controller, LampKind kind)
    {
        var emitter = Prepare(controller.Node, kind);
        var location = emitter.IsHeadlight ? CarLightLocation.Front : CarLightLocation.Rear;
        // Has to follow Prepare, which clears it. From then on Intensity is the fade alone, and
        // SetLightsOn and the runtime multiplier have no effect.
        emitter.lightSystemOwned = true;
        // A view whose island is not in the profile compares null with the location and is left
        // out.
        emitter.glowShapes = [.. controller.Node.FindAllInChildren<CarLightGlowView>()
            .Where(view => controller.Profile.FindIsland(view.IslandId)?.location == location)];
    }

    static VehicleLightFlareEmitter Prepare(Node host, LampKind kind)
    {
        var emitter = OfKind(host, kind);
        (emitter.settings, emitter.facingReference) = (VehicleLightFlareSettings.Load(), VehicleRoot(host));
        (emitter.lightSystemOwned, emitter.glowShapes, emitter.anchors) = (false, [], []);
        // RequiredCameraSeparation uses these to bring flares in front of the bodywork. The list
        // is taken now, so a renderer added later counts only after another Prepare.
        emitter.opaqueVehicleRenderers = [.. emitter.facingReference.FindAllInChildren<MeshRenderer>()
            .Where(renderer => renderer.Materials.Any(material => material?.Queue <= RenderQueue.LastOpaque))];
        return emitter;
    }

    static VehicleLightFlareEmitter OfKind(Node host, LampKind kind)
    {
        foreach (var component in host.Components)
            if (component is VehicleLightFlareEmitter emitter && emitter.kind == kind) return emitter;
        return host.Add(new VehicleLightFlareEmitter { kind = kind });
    }

    /// <summary>
    /// Without a CarVisuals above it, the top of the node's tree stands for the car.
    /// </summary>
    static Node VehicleRoot(Node node) => node.FindInParents<CarVisuals>()?.Node ?? node.Root;
}
