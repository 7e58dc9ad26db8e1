namespace Vantor.Data;

/// <summary>
/// What an engine is good at by its induction: a supercharger out of the bends, a turbo on the long straights. Over all roads none is faster.
/// </summary>
public readonly record struct EngineCharacter(float LowSpeedPull, float HighSpeedPull, float TopSpeed)
{
    const float LowSpeedKmh = 70f, HighSpeedKmh = 130f;

    public static readonly EngineCharacter Factory = new(1f, 1f, 1f);

    /// <summary>A car's own figures are those of its factory engine, so only one built on another path differs from them.</summary>
    public static EngineCharacter Of(CarDefinition? car, InductionPath path)
    {
        var (built, factory) = (Of(path), Of(CarUpgradePlan.For(car).FactoryPath));
        return new(built.LowSpeedPull / factory.LowSpeedPull, built.HighSpeedPull / factory.HighSpeedPull, built.TopSpeed / factory.TopSpeed);
    }

    public float PullAt(float kmh) => Maths.Lerp(LowSpeedPull, HighSpeedPull, Maths.SmoothRamp(LowSpeedKmh, HighSpeedKmh, kmh));

    static EngineCharacter Of(InductionPath path) => path switch
    {
        InductionPath.Supercharger => new(1.1f, 0.94f, 0.96f),
        InductionPath.Turbo => new(0.9f, 1.08f, 1.04f),
        _ => Factory,
    };
}
