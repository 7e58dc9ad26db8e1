/*
 * Compares the pins as they were at Snapshot with how they are when the map asks. EnsureDetected
 * does this once for each snapshot, Take hands out the result, and Finish clears it. Until Finish
 * is called Pending stays true, and with it HoldsReveals.
 */
using Vantor.Story;

namespace Vantor.CityMap;

/// <summary>Finds the story pin that was cleared while the map was away, and hands it to the map's celebration once.</summary>
public static class MapPinClearBeat
{
    static bool[] wasVisible = [], wasOffersStar = [];
    static bool detected;

    /// <summary>
    /// Subscribes when the class is first used, so that a reset of the game clears the static
    /// state.
    /// </summary>
    static MapPinClearBeat() => GameLoop.Resetting += Forget;

    public static int Pin { get; private set; } = -1;
    public static bool PinLeaves { get; private set; }
    public static int StarsBefore { get; private set; }
    public static int StarsAfter { get; private set; }

    /// <summary>New roads wait until the star has landed.</summary>
    public static bool HoldsReveals => Pending;

    public static bool PlayedThisSession { get; private set; }
    public static bool Pending => Pin >= 0;

    public static void Snapshot()
    {
        // Stops before the side work, so only opening races and career events are watched.
        int count = MapPins.FirstSidePin;
        if (wasVisible.Length != count) (wasVisible, wasOffersStar) = (new bool[count], new bool[count]);
        for (int pin = 0; pin < count; pin++)
        {
            wasVisible[pin] = MapPins.EventVisible(pin);
            wasOffersStar[pin] = wasVisible[pin] && MapPins.OffersStar(pin);
        }
        (StarsBefore, detected, Pin) = (CareerStars.Total, false, -1);
    }

    public static void EnsureDetected()
    {
        if (detected) return;
        (detected, Pin) = (true, -1);
        // Without a snapshot the array is empty and nothing is found. The lowest changed pin is
        // taken, and further ones are passed over.
        for (int pin = 0; pin < wasVisible.Length; pin++)
        {
            if (!wasVisible[pin]) continue;
            bool leaves = !MapPins.EventVisible(pin), starTaken = wasOffersStar[pin] && !MapPins.OffersStar(pin);
            if (!leaves && !starTaken) continue;
            (Pin, PinLeaves, StarsAfter) = (pin, leaves, CareerStars.Total);
            return;
        }
    }

    public static bool Take(out int pin, out bool leaves, out int starsBefore, out int starsAfter)
    {
        // Take leaves the pin in place; its values describe a clear only when it returns true.
        EnsureDetected();
        pin = Pin;
        leaves = PinLeaves;
        starsBefore = StarsBefore;
        starsAfter = StarsAfter;
        return Pending;
    }

    public static void Finish(bool played)
    {
        Pin = -1;
        PlayedThisSession |= played;
    }

    public static void Forget()
    {
        wasVisible = [];
        wasOffersStar = [];
        detected = false;
        Pin = -1;
        PinLeaves = PlayedThisSession = false;
        StarsBefore = StarsAfter = 0;
    }
}
