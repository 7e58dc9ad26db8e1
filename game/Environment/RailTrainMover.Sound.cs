/*
 * Gives the train a looping wheel sound on its body, made when it first runs and stopped when it
 * stands. SoundWheels is called at the end of each frame of the mover, so volume and pitch follow
 * the speed that Step has just set.
 */
using Vantor.Audio;

namespace Vantor.Environment;

// The wheels of a train that runs. It stands in silence.
public sealed partial class RailTrainMover
{
    const string WheelsClip = "Sounds/TrainLoop";
    const float SlowestPitch = 0.75f, LoudFromSpeed = 8f, SilentMetres = 120f;

    static readonly Curve Fading = Curve.Polyline(new(0f, 1f), new(0.25f, 0.4f), new(1f, 0f));

    AudioSource? wheels;

    void SoundWheels()
    {
        if (!Running || !body.IsAlive())
        {
            wheels?.Stop();
            return;
        }
        if (!wheels.IsAlive())
        {
            wheels = body.Add(new AudioSource
            {
                Clip = Assets.Load<AudioClip>(WheelsClip), Group = AudioRouting.Outside, Loop = true,
                Spatial = true, MaxDistance = SilentMetres, Rolloff = Fading,
            });
        }
        // Speed 4 gives half the volume, and 8 gives 1.
        wheels.Volume = speed / LoudFromSpeed;
        wheels.Pitch = Maths.Lerp(SlowestPitch, 1f, speed / cruiseSpeed);
        if (!wheels.IsPlaying) wheels.Play();
    }
}
