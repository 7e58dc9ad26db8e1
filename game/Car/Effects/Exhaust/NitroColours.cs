namespace Vantor.Car.Effects;

/// <summary>The colour of a boost, by its stage: cyan, violet, orange-red and gold.</summary>
static class NitroColours
{
    static readonly Color[] ByStage =
        [new(0.15f, 0.8f, 1f), new(0.15f, 0.8f, 1f), new(0.65f, 0.2f, 1f), new(1f, 0.25f, 0.05f), new(1f, 0.78f, 0.12f)];

    public static Color Of(int stage) => ByStage[Math.Clamp(stage, 0, ByStage.Length - 1)];

    public static bool IsNitroBurning(IVehiclePresentationSource source) => source.Nitro is { IsActive: true, IsSuspended: false };

    /// <summary>Air is drawn in the boost's colour while one burns, else in the effect's own.</summary>
    public static Color ResolveWindTint(IVehiclePresentationSource source, Color usual) =>
        IsNitroBurning(source) ? Of(source.Nitro!.CurrentBoostStage) : usual;
}
