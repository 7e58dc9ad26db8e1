namespace Vantor.App;

/// <summary>How smoothly a run was drawn.</summary>
public struct FramePaceSampler
{
    /// <summary>A frame longer than the first is a hitch; one longer than the second was a pause, and does not count.</summary>
    public const float HitchSeconds = 0.05f, PauseSeconds = 1f;

    double totalSeconds;
    float worstSeconds;

    public int Frames { get; private set; }
    public int HitchCount { get; private set; }
    public readonly double AverageFps => totalSeconds > 0 ? Math.Round(Frames / totalSeconds, 1) : 0;
    public readonly int WorstFrameMs => (int)(worstSeconds * 1000f + 0.5f);

    public void Tick(float seconds)
    {
        if (seconds is not (> 0f and <= PauseSeconds)) return;
        Frames++;
        totalSeconds += seconds;
        if (seconds > HitchSeconds) HitchCount++;
        worstSeconds = Math.Max(worstSeconds, seconds);
    }
}
