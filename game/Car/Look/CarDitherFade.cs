namespace Vantor.Car.Look;

/// <summary>Fades a whole car out through a dither pattern, without touching the materials that it shares with others.</summary>
public static class CarDitherFade
{
    public static readonly ShaderId GhostFadeId = "_GhostFade";

    /// <summary>What a ghost's shell is made of. What is laid over the body, such as stickers and letters, would show in it as patches.</summary>
    public static bool BelongsToShell(Renderer renderer) =>
        renderer.Material is { } material && material.Has(GhostFadeId) && material.Tag("LaidOver") == "";

    /// <param name="fade">0 is solid, 1 is gone.</param>
    public static void Set(Renderer[] renderers, float fade)
    {
        foreach (var renderer in renderers ?? [])
        {
            if (!renderer.IsAlive()) continue;
            if (renderer.Material?.Has(GhostFadeId) == true) renderer.Block.Set(GhostFadeId, fade);
            // The number on its plate has no pattern to fade by.
            else if (renderer.Node.Get<WorldText>() is { } number) number.Enabled = fade < 0.5f;
        }
    }
}
