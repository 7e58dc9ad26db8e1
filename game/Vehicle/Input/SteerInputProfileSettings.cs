/*
 * Holds one steering profile per kind of input and picks among them by source and by whether
 * drifting counts. LoadDefault keeps a single shared instance, so a change to a profile reaches
 * all who use it.
 */
namespace Vantor.Vehicle;

public enum SteerInputSource { None, Touch, Keyboard, Gamepad, HardwareWheel }

/// <summary>The steering profile of each kind of input.</summary>
public sealed class SteerInputProfileSettings : Asset
{
    static SteerInputProfileSettings cachedDefault;

    public SteerInputProfile touch = new()
    {
        deadzone = 0.04f, responseExponent = 1.55f, attackRate = 5.5f, returnRate = 12f, releaseReturnRate = 2.4f, smoothing = 25f,
    };

    /// <summary>
    /// With no attack or return rate, steering follows the keys at once; only after release does it
    /// unwind, from full to centre in about 0.42 s.
    /// </summary>
    public SteerInputProfile keyboard = new() { releaseReturnRate = 2.4f };

    public SteerInputProfile gamepad = new() { releaseReturnRate = 2.4f };

    /// <summary>They take the place of the others where slides are what counts.</summary>
    public SteerInputProfile keyboardDrift, gamepadDrift;
    public SteerInputProfile hardwareWheel = new();

    public static SteerInputProfileSettings LoadDefault() =>
        cachedDefault = cachedDefault.OrNull() ?? Assets.Load<SteerInputProfileSettings>("SteerInputProfileSettings") ?? new();

    /// <summary>
    /// A missing drift profile falls back to the plain one. None gets the touch profile.
    /// </summary>
    public SteerInputProfile GetProfile(SteerInputSource source, bool forDrift = false) => source switch
    {
        SteerInputSource.Keyboard => (forDrift ? keyboardDrift : null) ?? keyboard,
        SteerInputSource.Gamepad => (forDrift ? gamepadDrift : null) ?? gamepad,
        SteerInputSource.HardwareWheel => hardwareWheel,
        _ => touch,
    };
}
