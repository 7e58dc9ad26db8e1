using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>A driver who waits on the grid blips the throttle.</summary>
struct GridBlips
{
    bool isOpen;
    float timer, targetRpm, rise, fall;

    public float Throttle01 { get; private set; }

    /// <summary>He begins with a pause, so that a field does not blip in step.</summary>
    public static GridBlips Begin(float idleRpm)
    {
        var blips = new GridBlips { fall = 3.5f };
        blips.Close(idleRpm, Chance.Range(0.05f, 0.9f));
        return blips;
    }

    /// <returns>The revs after this step.</returns>
    public float Step(float rpm, float idleRpm, float redlineRpm, float dt)
    {
        timer -= dt;
        if (timer <= 0f && isOpen) Close(idleRpm, Chance.Range(0.35f, 0.95f));
        else if (timer <= 0f && rpm <= Lerp(idleRpm, redlineRpm, 0.12f)) Open(idleRpm, redlineRpm);

        Throttle01 = MoveTowards(Throttle01, isOpen ? 1f : 0f, (isOpen ? 14f : 5f) * dt);
        return Smooth.Towards(rpm, targetRpm, isOpen ? rise : fall, dt);
    }

    void Open(float idleRpm, float redlineRpm)
    {
        isOpen = true;
        targetRpm = Lerp(idleRpm, redlineRpm, Chance.Range(0.58f, 0.9f));
        timer = Chance.Range(0.28f, 0.48f);
        rise = Chance.Range(9f, 14f);
        fall = Chance.Range(2.6f, 3.8f);
    }

    void Close(float idleRpm, float seconds)
    {
        isOpen = false;
        targetRpm = idleRpm;
        timer = seconds;
    }
}
