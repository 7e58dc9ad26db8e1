namespace Vantor.Car.Effects;

/// <summary>Marks the renderer of a lamp assembly: material 0 is its lens, material 1 (if it has one) its housing.</summary>
public sealed class CarLightPart : Component
{
    [Authored] string islandId;
    [Authored(Optional = true)] Renderer assemblyRenderer, housingRenderer;

    public string IslandId => islandId;
    public Renderer AssemblyRenderer => assemblyRenderer;
    public Renderer HousingRenderer => housingRenderer;

    public void Configure(string id, Renderer lensTarget, Renderer housingTarget) =>
        (islandId, assemblyRenderer, housingRenderer) = (id, lensTarget, housingTarget);
}
