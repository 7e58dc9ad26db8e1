/*
 * Writes the card's state to the log a quarter of a second after LogDiagnosticsSoon is called,
 * when OnFrame finds the time in diagnosticsAt reached.
 */
namespace Vantor.Audio;

// A line for the log, for when the card cannot be seen and should be.
public sealed partial class RadioNowPlayingPresenter
{
    const float DiagnosticsDelaySeconds = 0.25f;

    /// <summary>
    /// Null means that nothing is pending, since a comparison with null is false in OnFrame.
    /// HideImmediately cancels a pending line this way.
    /// </summary>
    float? diagnosticsAt;

    public void LogDiagnosticsSoon()
    {
        if (Attached) diagnosticsAt = Time.UnscaledNow + DiagnosticsDelaySeconds;
        else Log.Info("[Radio] Card diagnostics: card prefab is missing its canvas or card.");
    }

    void WriteDiagnostics()
    {
        diagnosticsAt = null;
        if (!Attached)
        {
            Log.Info("[Radio] Card diagnostics: card vanished before the layout pass.");
            return;
        }
        Rect box = card.Rect().ScreenRect;
        Log.Info($"[Radio] Card diagnostics: active {card.IsActiveInTree}, alpha {cardGroup.Alpha:0.00}, "
            + $"rect x{box.Min.X:0} y{box.Min.Y:0} {box.Size.X:0}x{box.Size.Y:0}, canvas order {canvas.SortingOrder}, "
            + $"scale {canvas.Scale:0.00}, showing {Showing}, elapsed {elapsed:0.00}");
    }
}
