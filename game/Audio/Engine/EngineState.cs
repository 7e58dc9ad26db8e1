namespace Vantor.Audio;

/// <summary>What an engine is doing in one frame, as far as the ear is concerned.</summary>
public struct EngineState()
{
    public float rpm, minRpm = 1000f, maxRpm = 8200f;
    public float throttle = 1f;
    public int gear = 1;
    public bool shifting;
    public float limiterPulse;    // above 0.5 the fuel is cut
    public float speed;    // m/s
    public float nitroPressure;

    /// <summary>0 at idle, 1 at the red line.</summary>
    public readonly float Revs01 => Maths.InverseLerp(minRpm, maxRpm, rpm);
}
