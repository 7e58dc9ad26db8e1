using Vantor.Audio;
using Vantor.Data;
using Vantor.Save;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Gives a car an exhaust design in one of its finishes.</summary>
public static class ExhaustVisualApplicator
{
    public const string InstanceName = "ExhaustVisual";

    public static ExhaustDefinition ResolveStock(CarDefinition definition) => FactoryParts.Exhaust(definition);

    public static void ApplySaved(CarController_V2 car, CarDefinition definition) =>
        ApplyToCar(car, SelectionState.GetSelectedExhaust(definition), GarageCustomizationStore.GetSelectedExhaustFinish(definition));

    /// <summary>Null takes the exhaust off; without a finish it comes in its own.</summary>
    public static void ApplyToCar(CarController_V2 car, ExhaustDefinition exhaust, ExhaustFinish? finish = null)
    {
        if (!car.IsAlive()) return;
        var mount = car.Node.FindInChildren<ExhaustMount>() ?? car.Node.Add<ExhaustMount>();
        Node anchor = mount.ResolveAnchor();
        while (anchor.Find(InstanceName) is { } old) old.Retire();
        var engine = car.Node.FindInChildren<ProceduralEngineAudio>();
        engine?.SetExhaustTip(null);
        if (exhaust?.Template == null) return;

        Node instance = exhaust.Template.Instantiate(anchor);
        (instance.Name, instance.LocalScale) = (InstanceName, Vector3.One);
        instance.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        instance.SetLayerOfTree(anchor.Layer);
        ApplyFinish(instance, finish ?? exhaust.stockFinish);
        mount.Seat(instance);
        engine?.SetExhaustTip(instance.FindInChildren<ExhaustTipSet>());
    }

    public static void ApplyFinish(Node instance, ExhaustFinish finish)
    {
        if (ExhaustFinishCatalog.Instance is not { AuthoredShell: { } shell } catalog) return;
        foreach (var renderer in instance.FindAllInChildren<Renderer>())
            renderer.Materials = [.. renderer.Materials.Select(material => material == shell ? catalog.Get(finish) : material)];
    }
}
