/*
 * Gives a race gate its colours and effect strengths as one asset, and picks a colour and an
 * intensity to suit the gate's state. Both getters go through the same generic choice, so colour
 * and intensity group the states alike.
 */
namespace Vantor.Track;

public enum HologramGateState { Hidden, Start, Lap, FinalLap, Finish }

/// <summary>The colours of the gates and the strengths of their effects.</summary>
public sealed class HologramGateStyle : Asset
{
    public Color startColor = new(0.035f, 0.6f, 1f), lapColor = new(0.08f, 1f, 0.3f), finishColor = new(0.97f, 0.985f, 1f);
    public float startIntensity = 2.45f, lapIntensity = 2.25f, finishIntensity = 2.85f;
    public float panelOpacity = 0.34f, labelOpacity = 1f, borderOpacity = 0.95f, haloOpacity = 0.58f, chevronOpacity = 0.75f;
    public float grainStrength = 0.11f, scanlineStrength = 0.2f, flickerStrength = 0.018f, glitchStrength = 0.6f;
    public float sweepStrength = 0.85f, sweepInterval = 3.4f;
    public float groundGlowOpacity = 0.16f, groundGlowIntensity = 1.18f;

    public Color GetColor(HologramGateState state) => ByState(state, startColor, lapColor, finishColor);

    public float GetIntensity(HologramGateState state) => ByState(state, startIntensity, lapIntensity, finishIntensity);

    /// <summary>
    /// Lap and FinalLap share the lap value, and Hidden falls to the start value with Start. A
    /// state added to the enum would also look like Start until it had an arm here.
    /// </summary>
    static T ByState<T>(HologramGateState state, T start, T lap, T finish) => state switch
    {
        HologramGateState.Lap or HologramGateState.FinalLap => lap,
        HologramGateState.Finish => finish,
        _ => start,
    };
}
