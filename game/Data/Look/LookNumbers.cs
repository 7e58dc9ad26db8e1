namespace Vantor.Data;

/// <summary>A look may come from a save, a ghost or another player, and clamping alone lets "not a number" through.</summary>
static class LookNumbers
{
    public static float OrIfNotFinite(this float value, float fallback) => float.IsFinite(value) ? value : fallback;
}
