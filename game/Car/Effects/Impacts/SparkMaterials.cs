namespace Vantor.Car.Effects;

/// <summary>What flies off metal and out of a fire: sparks, the star of a flash, and splinters. All cars share them.</summary>
static class SparkMaterials
{
    const float SparkEmissionIntensity = 2.4f;

    /// <summary>Of the view's height: a spark stays a short line where it passes the lens.</summary>
    public const float ThickestShare = 0.003f, LongestShare = 0.07f;

    static Material? sparks, flash, chips;

    static SparkMaterials() => GameLoop.Resetting += () => (sparks, flash, chips) = (null, null, null);

    public static Material Sparks => sparks ??= Make("WallSparks_Runtime", null);
    public static Material Flash => flash ??= Make("WallFlash_Runtime", "STAR");
    public static Material Chips => chips ??= Make("Splinters_Runtime", "CHIP");

    static Material Make(string name, string? shape)
    {
        Material material = ExhaustFlameVfx.MakeSparkMaterial(name);
        material.Properties.Set("_Intensity", SparkEmissionIntensity);
        if (shape != null) material.SetKeyword(shape, on: true);
        return material;
    }
}
