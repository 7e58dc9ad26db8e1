using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Rendering;

/// <summary>Keeps a car material's wear keyword in step with its dirt, scratches and rust, so that a clean car pays for none.</summary>
public static class VehicleLiteMaterials
{
    const string WearKeyword = "_VEHICLE_WEAR_ON";

    static readonly (ShaderId Sides, ShaderId Top)[] Wear =
        [("_DirtBySide", "_DirtTop"), ("_ScratchesBySide", "_ScratchesTop"), ("_RustBySide", "_RustTop")];

    public static bool IsVehicle([NotNullWhen(true)] Material? material) =>
        material?.Shader.FullName.StartsWith("Vantor/Vehicle/", StringComparison.Ordinal) ?? false;

    public static bool HasAnyWear(Material? material) => material != null && material.Has(Wear[0].Sides)
        && Array.Exists(Wear, kind =>
            material.Properties.GetVector(kind.Sides).LengthSquared() > 0.000001f || material.Properties.GetFloat(kind.Top) > 0.001f);

    /// <summary>How the clean parts of a car will be drawn once they have picked up their first dirt.</summary>
    public static IEnumerable<DrawItem> OnceWorn(Node car) =>
        from renderer in car.FindAllInChildren<MeshRenderer>()
        where renderer.Mesh.IsAlive()
        from slot in Enumerable.Range(0, Math.Min(renderer.Materials.Length, renderer.Mesh!.SubMeshes.Length))
        where IsClean(renderer.Materials[slot])
        select new DrawItem(renderer.Mesh!, Worn(renderer.Materials[slot]!, car), Matrix4x4.Identity) { SubMesh = slot };

    public static void SyncKeywords(Material material)
    {
        if (IsVehicle(material)) material.SetKeyword(WearKeyword, HasAnyWear(material));
    }

    static bool IsClean(Material? material) => IsVehicle(material) && material.Has(Wear[0].Sides) && !material.IsKeywordOn(WearKeyword);

    // With the pictures of its dirt too, for which a driver makes other machine code than for their stand-ins.
    static Material Worn(Material material, Node car)
    {
        Material worn = material.Copy();
        string? id = car.Get<CarController_V2>() is { } driven ? CarVisualCustomizationApplicator.ResolveWearMaskId(driven) : null;
        CarVisualCustomizationApplicator.ApplyWearToMaterial(worn, VehicleWearSettings.CompletelyDirty, id, null);
        return worn;
    }
}
