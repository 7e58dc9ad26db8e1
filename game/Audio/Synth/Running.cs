using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>The smoothed state that all layers read for one step of 64 samples.</summary>
public struct Running
{
    public const int Step = 64;

    public float Rpm;
    public float Rev;       // 0 at idle, 1 at the top
    public float Load;
    public float Bite;      // the bark of a throttle just opened
    public float Cam;       // 1 on the high cam
    public float Nitro;
    public float Tuning;    // upgrade stage, 0 to 1
    public bool Cut;

    /// <summary>1 when the throttle is shut above idle and the wheels turn the engine.</summary>
    public readonly float Overrun => (1f - Ramp(0.05f, 0.3f, Load)) * Ramp(0.04f, 0.2f, Rev);

    public readonly float Idling => (1f - Ramp(0.1f, 0.5f, Load)) * (1f - Ramp(0.02f, 0.2f, Rev));
}
