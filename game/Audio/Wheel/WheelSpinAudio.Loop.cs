/*
 * Runs one looping source through a linear fade. Start and FadeTo only set a target and a rate;
 * Tick must be called regularly to move the level, apply volume and pitch, and stop the source
 * once it has faded out.
 */
namespace Vantor.Audio;

public static partial class WheelSpinAudio
{
    /// <summary>A looping sound under an envelope that moves in a straight line.</summary>
    sealed class Loop(AudioSource source)
    {
        float level, target, rate;

        public bool IsWanted => target > 0f;

        public void Start(AudioClip clip, float fadeIn)
        {
            if (clip == null) return;
            source.Clip = clip;
            source.Loop = true;
            source.Volume = 0f;
            level = 0f;
            source.Play();
            FadeTo(1f, fadeIn);
        }

        /// <summary>
        /// The rate is for the full range, so a 0.34 s fade that begins at level 0.5 is over in
        /// 0.17 s.
        /// </summary>
        public void FadeTo(float value, float seconds) => (target, rate) = (value, 1f / Math.Max(seconds, 0.01f));

        public void Stop()
        {
            level = target = 0f;
            source.Stop();
        }

        public void Tick(float volume, float pitch)
        {
            if (!source.IsPlaying) return;
            level = Maths.MoveTowards(level, target, rate * Time.UnscaledFrame);
            (source.Volume, source.Pitch) = (level * volume * Library.masterVolume, pitch);
            if (level == 0f && target == 0f) Stop();
        }
    }
}
