namespace Vantor.Car;

/// <summary>Puts a saved build on any car. Call it last, when the body has its shape.</summary>
public static class FabricationApplicator
{
    /// <summary>No parts cost nothing; on a car that wore some they take them off.</summary>
    public static CarFabricationRuntime? Apply(Node car, string? text)
    {
        var runtime = string.IsNullOrEmpty(text) ? CarFabricationRuntime.Find(car) : CarFabricationRuntime.Ensure(car);
        runtime?.Apply(text, BodySculptApplicator.Find(car));
        return runtime;
    }
}
