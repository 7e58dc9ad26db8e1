/*
 * Copies the rim mesh and materials of a wheel design onto a car's wheels. ApplyToCar finds the
 * design's rim art, has ApplyToSlot fill each wheel, prepares the spun versions, and then refits
 * the tyres and ground shadow if asked. Rim art is whatever mesh is neither tyre nor brake, a test
 * shared by the search in the design and the hiding of old art on the car.
 */
using Vantor.Car.Effects;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Puts a rim design on a car's four wheels.</summary>
public static class WheelVisualApplicator
{
    public static void ApplyToCar(CarController_V2 car, WheelDefinition? wheel, bool refreshTires)
    {
        if (!car.IsAlive() || wheel is not { HasTemplate: true }) return;
        // A car that keeps its authored wheels skips the swap but can still have its tyres
        // refitted. One with no applied definition takes the new rim.
        if (car.AppliedDefinition is not { keepAuthoredWheels: true })
        {
            // A design without rim art ends the whole call, tyre refit included.
            if (FindRimFilter(wheel.Template!.Root) is not { } source) return;
            foreach (var slot in car.Wheels) ApplyToSlot(slot, source);
            PrepareSpunRims(source);
            if (wheel.FactoryLipTint is { } tint) CarVisualCustomizationApplicator.ApplyRimLip(car.Node, tint, wheel.FactoryLipFinish);
        }
        if (!refreshTires) return;
        TireVisualApplicator.Refit(car);
        car.Node.FindInChildren<CarGroundShadowController>()?.RefreshWheelMetrics();
    }

    /// <summary>Does on any thread what the first car with this rim would wait for.</summary>
    public static void Prepare(Template design)
    {
        if (FindRimFilter(design.Root) is { } source) PrepareSpunRims(source);
    }

    /// <summary>The node that shows a wheel's rim.</summary>
    [return: NotNullIfNotNull(nameof(anchor))]
    public static Node? FindVisualTarget(Node? anchor) => anchor == null || anchor.Get<MeshRenderer>() != null
        ? anchor
        : Array.Find(anchor.Children.ToArray(), child => !WheelController.IsBrakePart(child) && child.Get<MeshRenderer>() != null)
            ?? anchor;

    public static MeshRenderer? FindRimFilter(Node design) => RimArtOf(design).FirstOrDefault();

    public static bool IsTireObject(Node node) =>
        node.Name.Contains("tire", StringComparison.OrdinalIgnoreCase) || node.Name.Contains("tyre", StringComparison.OrdinalIgnoreCase);

    public static bool IsBrakeObject(Node node) => WheelController.IsUnderBrakePart(node, node.FindInParents<WheelController>()?.Node);

    /// <summary>
    /// VersionsOf lists show, race and middle. The level's number is used as the count to skip, so
    /// the enum and that list must keep the same order.
    /// </summary>
    static void PrepareSpunRims(MeshRenderer source) => SpunRim.Prepare(PartModel.VersionsOf(source).Skip((int)CarDetailLevel.Race));

    static IEnumerable<MeshRenderer> RimArtOf(Node root) =>
        root.FindAllInChildren<MeshRenderer>().Where(art => !IsTireObject(art.Node) && !IsBrakeObject(art.Node));

    static void ApplyToSlot(WheelController wheel, MeshRenderer source)
    {
        Node target = FindVisualTarget(wheel.Anchor);
        target.Active = true;
        var rim = target.GetOrAdd<MeshRenderer>();
        (rim.Mesh, rim.Materials) = (source.Mesh, [.. source.Materials]);
        target.FindInParents<CarDetail>()?.Add(rim, [.. PartModel.VersionsOf(source), null]);
        // This may turn off the target's own renderer, which is why the rim is enabled after the
        // loop.
        foreach (var art in RimArtOf(wheel.Anchor)) art.Enabled = false;
        rim.Enabled = true;
    }
}
