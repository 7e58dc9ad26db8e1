namespace Vantor.Rendering;

public static class Roadside
{
    static readonly ShaderId RailsYieldId = "_VantorRailsYield";

    /// <summary>At 1 the guard rails beside the lens have sunk into the ground, at 0 they stand.</summary>
    public static float RailsYield
    {
        get;
        set
        {
            if (field != value) Shader.Globals.Set(RailsYieldId, field = value);
        }
    }
}
