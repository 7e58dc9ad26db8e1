namespace Vantor.Engine.Signal;

/// <summary>How a room answers. Wet is the tail's gain for noise; the echoes come after 11, 29 and 53 ms.</summary>
public readonly record struct Room(float Seconds, float DampHz, float LowCutHz, float Wet, float Echo1, float Echo2, float Echo3)
{
    public Room Towards(Room other, float share)
    {
        float Mix(float from, float to) => Dsp.Lerp(from, to, share);
        return new Room(
            Mix(Seconds, other.Seconds), Mix(DampHz, other.DampHz), Mix(LowCutHz, other.LowCutHz), Mix(Wet, other.Wet),
            Mix(Echo1, other.Echo1), Mix(Echo2, other.Echo2), Mix(Echo3, other.Echo3));
    }
}
