/*
 * Plays overlapping tweens from one clock. Tween adds a track and returns the sequence for
 * chaining, Sample puts every track at a given time, and Run calls Sample each frame until the
 * latest track has ended. Samplers must not add tracks, since the list is being walked while they
 * run.
 */
namespace Vantor.UI.Animation;

/// <summary>A small timeline of eased tracks, each of which hands a value from 0 to 1 to its sampler.</summary>
public sealed class UiAnimationSequence
{
    /// <summary>
    /// Keeps Sample from dividing by zero; a track of no length becomes a step.
    /// </summary>
    public const float ShortestTrack = 0.0001f;

    readonly List<Track> tracks = [];

    public float Duration { get; private set; }

    /// <summary>Adds a track; without an easing it is smooth.</summary>
    public UiAnimationSequence Tween(float delay, float duration, Action<float> sample, Func<float, float>? easing = null)
    {
        if (sample == null) return this;
        tracks.Add(new Track(Math.Max(delay, 0f), Math.Max(duration, ShortestTrack), sample, easing ?? Ease.Smooth));
        // The latest end counts, not the sum: 0 to 0.4 and 0.2 to 0.5 make 0.5.
        Duration = Math.Max(Duration, tracks[^1].End);
        return this;
    }

    public void Sample(float time)
    {
        // Tracks are also sampled before their delay, at 0, and after their end, at 1. Where two
        // write the same value, the one added later wins.
        foreach (var track in tracks)
            track.Sample(track.Easing(time >= track.End ? 1f : Maths.Clamp01((time - track.Delay) / track.Duration)));
    }

    /// <summary>A routine that plays the timeline on unscaled time.</summary>
    public IEnumerator Run(Action? completed = null)
    {
        // Sets the opening state before the first wait, so no frame shows the old one.
        Sample(0f);
        for (float elapsed = 0f; elapsed < Duration;)
        {
            yield return null;
            elapsed += Time.UnscaledFrame;
            // The last sample falls exactly on Duration, so each track finishes at 1 however long
            // the frame was.
            Sample(Math.Min(elapsed, Duration));
        }

        // Not reached if the routine is stopped early.
        completed?.Invoke();
    }

    public static class Ease
    {
        public static float Linear(float t) => t;
        public static float Smooth(float t) => Maths.SmoothStep(t);
        public static float InCubic(float t) => Easing.InCubic(t);
        public static float OutCubic(float t) => Easing.OutCubic(t);
        public static float InOutCubic(float t) => Easing.InOutCubic(t);
        /// <summary>
        /// Goes past 1 before it settles, so its sampler must bear that.
        /// </summary>
        public static float OutBack(float t) => Easing.OutBack(t);
    }

    readonly record struct Track(float Delay, float Duration, Action<float> Sample, Func<float, float> Easing)
    {
        public float End => Delay + Duration;
    }
}
