using Vantor.Audio;

namespace Vantor.CityMap;

/// <summary>The sound and the shake of each moment in which a win is celebrated.</summary>
public static class MapBeatCues
{
    public static void PinClear()
    {
        UIAudio.Play(UICue.PinClear);
        Haptics.Medium();
    }

    /// <summary>The pin gathers itself before it lets its star go.</summary>
    public static void StarCharge() => UIAudio.Play(UICue.StarCharge);

    public static void StarLand()
    {
        UIAudio.Play(UICue.StarLand);
        Haptics.Light();
    }

    public static void GateOpen()
    {
        UIAudio.Play(UICue.GateOpen);
        Haptics.Medium();
    }

    public static void NextPinUnlock() => UIAudio.Play(UICue.NextPinUnlock);
}
