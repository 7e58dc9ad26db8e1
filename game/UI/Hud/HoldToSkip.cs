namespace Vantor.UI.Hud;

/// <summary>Turns a finger, Enter, Space or the pad's south button, held for a second, into one signal.</summary>
public struct HoldToSkip
{
    public const float Seconds = 1f;

    float held;

    // A press that was there from the start does not count.
    bool armed;

    public readonly float Progress => Maths.Clamp01(held / Seconds);

    static bool IsPressed => Input.IsPointerHeld || Input.IsTapKeyDown;

    /// <returns>True once, when a hold is complete.</returns>
    public bool Tick(float unscaledDt)
    {
        if (!IsPressed) (held, armed) = (0f, true);
        else if (armed) held += unscaledDt;
        if (held < Seconds) return false;
        Reset();
        return true;
    }

    public void Reset() => (held, armed) = (0f, false);
}
