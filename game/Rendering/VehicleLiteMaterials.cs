namespace Vantor.Rendering;

/// <summary>Keeps a car material's wear keyword in step with its dirt, scratches and rust, so that a clean car pays for none.</summary>
public static class VehicleLiteMaterials
{
    const string WearKeyword = "_VEHICLE_WEAR_ON";

    static readonly (ShaderId Sides, ShaderId Top)[] Wear =
        [("_DirtBySide", "_DirtTop"), ("_ScratchesBySide", "_ScratchesTop"), ("_RustBySide", "_RustTop")];

    public static bool IsVehicle(Material material) =>
        material?.Shader.FullName.StartsWith("Vantor/Vehicle/", StringComparison.Ordinal) ?? false;

    public static bool HasAnyWear(Material material) => material != null && material.Has(Wear[0].Sides)
        && Array.Exists(Wear, kind =>
            material.Properties.GetVector(kind.Sides).LengthSquared() > 0.000001f || material.Properties.GetFloat(kind.Top) > 0.001f);

    /// <summary>How a car's clean materials will be drawn once it has picked up its first dirt.</summary>
    public static IEnumerable<Material> OnceWorn(Node car)
    {
        foreach (Material material in car.FindAllInChildren<Renderer>().SelectMany(renderer => renderer.Materials).Distinct())
        {
            if (!IsVehicle(material) || !material.Has(Wear[0].Sides) || material.IsKeywordOn(WearKeyword)) continue;
            Material worn = material.Copy();
            worn.SetKeyword(WearKeyword, true);
            yield return worn;
        }
    }

    public static void SyncKeywords(Material material)
    {
        if (IsVehicle(material)) material.SetKeyword(WearKeyword, HasAnyWear(material));
    }
}
