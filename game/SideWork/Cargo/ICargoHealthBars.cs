namespace Vantor.Story;

/// <param name="Broken">The piece is out.</param>
/// <param name="Straining">The piece is over its rating now.</param>
public readonly record struct CargoBarState(float Health, bool Broken, bool Straining);

/// <summary>What the HUD needs to float a bar over each box or strap.</summary>
public interface ICargoHealthBars
{
    bool Loaded { get; }
    int BarCount { get; }
    float BarScale { get; }

    CargoBarState BarState(int index);

    Vector3 BarAnchorWorld(int index);

    Vector2 BarOffset(int index);

    string GoneLabel(int index);
}
