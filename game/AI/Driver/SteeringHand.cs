namespace Vantor.AI;

/// <summary>Adds the lag and the tremor of a hand to a steering command.</summary>
public struct SteeringHand
{
    const float NoiseAmplitude = 0.12f, LagSeconds = 0.1f;

    float time, lagged;
    bool isPrimed;

    /// <param name="noise">Above 0; 1 is an ordinary hand.</param>
    public float Follow(float steering, float noise, int seed, float dt)
    {
        time += dt;
        lagged = isPrimed ? Smooth.Towards(lagged, steering, 1f / (LagSeconds * noise), dt) : steering;
        isPrimed = true;
        float tremor = (BotNoise.Value(seed + 1601, 0.7f * time) + 0.5f * BotNoise.Value(seed + 1607, 1.9f * time)) / 1.5f;
        return lagged + NoiseAmplitude * noise * tremor;
    }
}
