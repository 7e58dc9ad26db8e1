namespace Vantor.Replay;

public enum ReplayHighlightType : byte { Drift, Impact, Finish }

/// <summary>A moment worth a mark on the timeline.</summary>
public readonly record struct ReplayHighlight(float Time, int CarIndex, ReplayHighlightType Type, float Intensity);

/// <summary>A whole race as it can be watched again. It lives only in memory.</summary>
public sealed class ReplayRecording
{
    public string? TrackKey;
    public float FrameInterval, Duration;    // seconds
    public int PlayerIndex;
    public string ModeLabel;
    public readonly List<ReplayCarRecording> Cars = [];
    public readonly List<ReplayHighlight> Highlights = [];

    /// <summary>It was put together from ghost files, and has no live cars behind it.</summary>
    public bool FromFile;

    public bool IsValid => (uint)PlayerIndex < Cars.Count && Duration > 0f && Cars[PlayerIndex].HasFrames;
}
