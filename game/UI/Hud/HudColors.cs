namespace Vantor.UI.Hud;

/// <summary>The colours that several pieces of the HUD share.</summary>
public static class HudColors
{
    /// <summary>Go, finished, target met.</summary>
    public static readonly Color CountdownGo = new(0.3f, 0.95f, 0.45f);

    /// <summary>Scoring right now.</summary>
    public static readonly Color DriftActive = new(0.32f, 0.95f, 1f);
}
