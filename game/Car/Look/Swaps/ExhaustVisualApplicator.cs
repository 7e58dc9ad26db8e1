/*
 * Swaps the exhaust that hangs on a car's anchor. ApplySaved looks up the player's choice and
 * passes it to ApplyToCar, which clears the anchor, has Fit build the new instance, and then hands
 * the resulting tip set to the fumes, the engine sound and the shake. Fit leaves the finish to
 * ApplyFinish, which can also be called alone on an instance.
 */
using Vantor.Audio;
using Vantor.Car.Decals;
using Vantor.Car.Effects;
using Vantor.Vehicle;
using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Car.Look;

/// <summary>Gives a car an exhaust design in one of its finishes.</summary>
public static class ExhaustVisualApplicator
{
    public const string InstanceName = "ExhaustVisual";

    public static ExhaustDefinition? ResolveStock(CarDefinition definition) => FactoryParts.Exhaust(definition);

    public static void ApplySaved(CarController_V2 car, CarDefinition definition) =>
        ApplyToCar(car, SelectionState.GetSelectedExhaust(definition), GarageCustomizationStore.GetSelectedExhaustFinish(definition));

    /// <summary>Null takes the exhaust off; without a finish it comes in its own.</summary>
    public static void ApplyToCar(
        CarController_V2 car, ExhaustDefinition? exhaust, ExhaustFinish? finish = null, bool configureShake = true)
    {
        if (!car.IsAlive()) return;
        var mount = car.Node.FindInChildren<ExhaustMount>() ?? car.Node.Add<ExhaustMount>();
        // Retire unparents an instance at once, so the search below stops finding it and the loop
        // ends, having cleared duplicates as well.
        Node anchor = mount.ResolveAnchor();
        while (anchor.Find(InstanceName) is { } old) old.Retire();

        // The shake looks for it, to follow the revs.
        ExhaustController fumes = ExhaustController.Of(car);
        // No exhaust, or one without a template, gives a null tip set. The calls below still run
        // with it, so ports and sound do not keep the old tips.
        var tipSet = exhaust?.Template == null ? null : Fit(car, mount, exhaust, finish ?? exhaust.stockFinish);
        if (configureShake) tipSet?.Node.GetOrAdd<ExhaustShakeController>().Configure(anchor);
        fumes.SetPorts(tipSet?.TipAnchors);
        car.Node.FindInChildren<ProceduralEngineAudio>()?.SetExhaustTip(tipSet);
        ExhaustExitHoles.Refresh(car.Node);
    }

    public static void ApplyFinish(Node instance, ExhaustFinish finish)
    {
        // Slots are matched by the authored shell material, so a slot that already holds another
        // finish stays as it is.
        if (ExhaustFinishCatalog.Instance is not { AuthoredShell: { } shell } catalog) return;
        foreach (var renderer in instance.FindAllInChildren<Renderer>())
            renderer.Materials = [.. renderer.Materials.Select(material => material == shell ? catalog.Get(finish) : material)];
    }

    /// <summary>
    /// A null result means that there are no tips to work with; the instance stays mounted all the
    /// same.
    /// </summary>
    static ExhaustTipSet? Fit(CarController_V2 car, ExhaustMount mount, ExhaustDefinition exhaust, ExhaustFinish finish)
    {
        Node instance = exhaust.Template!.Instantiate(mount.FindAnchor());
        instance.Name = InstanceName;
        instance.SetLayerOfTree(instance.Parent!.Layer);

        var tipSet = ExhaustOutlets.LayOut(instance, exhaust, mount);
        ExhaustSpread.Apply(car, mount, instance, tipSet);
        mount.TryGetDesignFit(exhaust.Id, out Vector3 correction, out float scale);
        instance.SetLocalPose(ExhaustSeat.Offset(mount, tipSet, slide: 0, car) + correction, Quaternion.Identity);
        instance.LocalScale = new Vector3(scale);
        if (tipSet != null) ExhaustMuffler.Hang(tipSet, mount);
        // Reaches the renderers that hang under the instance by now, so it follows the steps that
        // build it up.
        ApplyFinish(instance, finish);
        tipSet?.ShowMuffler(MufflerVariant.Stock);
        return tipSet;
    }
}
