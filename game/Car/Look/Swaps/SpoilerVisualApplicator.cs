/*
 * Swaps the spoiler on a car's mount node. The fits found under the mount are patterns that stay
 * there, hidden, while the spoiler on show is a clone named InstanceName. ApplyToCar retires the
 * last clone, hides the other children, has Mount clone the matching fit, and finally tells the
 * wind lines that their sources changed.
 */
using Vantor.Car.Effects;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Mounts a spoiler on a car that has a place for it.</summary>
public static class SpoilerVisualApplicator
{
    public const string MountName = "SpoilerPoint", InstanceName = "SpoilerVisual";

    /// <summary>The wing that is part of a car's design: its definition, and its fit on each car that has one.</summary>
    public const string StockName = "wing_factory";

    public static void ApplySaved(CarController_V2 car, CarDefinition definition) =>
        ApplyToCar(car, SelectionState.GetSelectedSpoiler(definition));

    /// <summary>Null takes the spoiler off.</summary>
    public static void ApplyToCar(CarController_V2 car, SpoilerDefinition? spoiler)
    {
        if (!car.IsAlive()) return;
        Node mount = SpoilerDefinition.FindDeep(car.Node, MountName) ?? new Node(MountName, car.Node) { Layer = car.Node.Layer };
        Node? fit = spoiler?.FindAuthoredFit(mount);
        // Works on a copy of the children, because Retire takes nodes out of the list during the
        // loop.
        foreach (Node child in mount.Children.ToArray())
        {
            if (child.Name == InstanceName) child.Retire();
            else child.Active = false;
        }

        if (fit != null) Mount(fit, spoiler!.Template!);
        else if (spoiler?.Template != null)
            Log.Warning($"[Spoilers] '{spoiler.DisplayName}' has no fitted instance under '{car.Node.Name}/{MountName}' "
                + "and was not mounted.");
        // Runs after a removal or a failed mount too, since the old spoiler is gone by then.
        RefreshWindLines(car);
    }

    static void RefreshWindLines(CarController_V2 car)
    {
        car.Node.Get<BodyWindLinesController>()?.MarkSourcesDirty();
        car.Node.Get<CarWindLinesController>()?.MarkSourcesDirty();
    }

    static void Mount(Node fit, Template model)
    {
        // The loop in ApplyToCar has just hidden the fit, so its clone must be switched on by
        // hand.
        Node wing = fit.Clone(fit.Parent);
        (wing.Name, wing.Active) = (InstanceName, true);
        wing.SetLayerOfTree(fit.Parent!.Layer);
        // A fit without a mesh is furnished by the seat from the template. One with its own mesh
        // needs its clone registered, under the versions known for the fit's renderer.
        if (wing.FindInChildren<MeshRenderer>() is not { } art) fit.Parent.Get<SpoilerSeat>()?.Furnish(wing, model);
        else if (fit.FindInParents<CarDetail>() is { } detail && detail.VersionsOf(fit.FindInChildren<MeshRenderer>()) is { } versions)
            detail.Add(art, versions);
    }
}
