namespace Vantor.Car.Effects;

/// <summary>A light animation that draws over a car's lamps, as their controller sees it.</summary>
public interface ILightWeave
{
    bool IsBound(CarLightIsland island);

    void AppendLensProperties(CarLightIsland island, PropertyBlock block);

    void OverrideFlare(CarLightIsland island, CarLightGlowView view, ref Color color, ref float scale);

    void ApplyGlowShells();
}
