namespace Vantor.Car.Look;

/// <summary>Keeps the paint materials that were copied for one car, and destroys them with it.</summary>
public sealed class PaintInstanceOwner : Component
{
    readonly List<(Renderer User, Material Copy)> copies = [];

    /// <summary>A slot's material as a copy that only its renderer uses.</summary>
    public static Material Own(Node car, Renderer renderer, int slot) => car.GetOrAdd<PaintInstanceOwner>().Own(renderer, slot);

    // A clone arrives with the paint of the car that it was made from, and may outlive that.
    protected override void OnCreate()
    {
        foreach (var renderer in Node.FindAllInChildren<Renderer>())
        {
            for (int slot = 0; slot < renderer.Materials.Length; slot++)
            {
                if (CarVisualCustomizationApplicator.IsBodyColorMaterial(renderer.Materials[slot])) Own(renderer, slot);
            }
        }
    }

    protected override void OnDestroy()
    {
        foreach (var (_, copy) in copies) copy.OrNull()?.Destroy();
    }

    Material Own(Renderer renderer, int slot)
    {
        Material before = renderer.Materials[slot]!, own = renderer.OwnMaterial(slot)!;
        if (own == before) return own;
        copies.RemoveAll(entry => !entry.User.IsAlive() || !entry.Copy.IsAlive());
        copies.Add((renderer, own));
        return own;
    }
}
