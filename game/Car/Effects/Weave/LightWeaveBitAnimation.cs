namespace Vantor.Car.Effects;

/// <summary>How the lenses of one end are offset in time: not at all, from left to right, or pair by pair.</summary>
public enum LightWeaveSyncMode { Together, Cascade, MirroredPairs }

/// <summary>A small looping film of lit and unlit cells, for a lamp.</summary>
public sealed class LightWeaveBitAnimation : Asset
{
    public const int MinFramesPerSecond = 4, MaxFramesPerSecond = 18, MaxSide = 32;

    public string contentId;
    public int width = 16, height = 16, framesPerSecond = 10;

    /// <summary>A bit for each cell, from the top left and lowest bit first.</summary>
    public byte[] packedKeyframes;

    /// <summary>The keyframe of each tick.</summary>
    public byte[] timeline;

    /// <summary>Where the picture is at each tick, from -127 (as far left as it fits) to 127.</summary>
    public sbyte[] motionX;
    public LightWeaveSyncMode syncMode;
    public int syncDelayTicks = 1, previewTick;

    public string ContentId => contentId;
    public int Width => width;
    public int Height => height;
    public LightWeaveSyncMode SyncMode => syncMode;
    public int SyncDelayTicks => syncDelayTicks;
    public int PreviewTick => previewTick;
    public int FramesPerSecond => Math.Clamp(framesPerSecond, MinFramesPerSecond, MaxFramesPerSecond);
    public int BytesPerKeyframe => (width * height + 7) / 8;
    public int KeyframeCount => (packedKeyframes?.Length ?? 0) / Math.Max(1, BytesPerKeyframe);
    public int TimelineLength => timeline?.Length ?? 0;
    public bool HasMotion => TimelineLength > 0 && motionX?.Length == TimelineLength;

    public int KeyframeAt(int tick) => timeline[tick];

    public int MotionAt(int tick) => HasMotion ? motionX[tick] : 0;

    public bool Bit(int keyframe, int x, int y)
    {
        int bit = x + y * width;
        return (packedKeyframes[keyframe * BytesPerKeyframe + bit / 8] >> (bit % 8) & 1) != 0;
    }

    public bool UnionBit(int x, int y) => Enumerable.Range(0, KeyframeCount).Any(keyframe => Bit(keyframe, x, y));

    /// <summary>What is wrong with it.</summary>
    public string? Validate()
    {
        if (string.IsNullOrEmpty(contentId)) return "missing content id";
        if (width is < 1 or > MaxSide || height is < 1 or > MaxSide) return "size outside 1-32";
        if (packedKeyframes is not { Length: > 0 } || packedKeyframes.Length % BytesPerKeyframe != 0)
            return "keyframe payload length is wrong";
        if (TimelineLength == 0) return "empty timeline";
        if (Array.FindIndex(timeline, keyframe => keyframe >= KeyframeCount) is >= 0 and var tick)
            return $"timeline tick {tick} names a missing keyframe";
        if (motionX is { Length: > 0 } && !HasMotion) return "motion track length differs from the timeline";
        return framesPerSecond == FramesPerSecond ? null : "frame rate outside 4-18";
    }
}
