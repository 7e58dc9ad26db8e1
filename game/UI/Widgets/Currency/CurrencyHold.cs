namespace Vantor.UI.Widgets;

/// <summary>An amount that the player owns already but that the wallet does not show until its coins have landed.</summary>
public sealed class CurrencyHold
{
    public const float CountSeconds = 0.6f;

    float countFrom, countStart = -1f;

    public int Held { get; private set; }
    public bool Counting => countStart >= 0f;

    public void Hold(int amount)
    {
        if (amount < 1) return;
        Held += amount;
        countFrom += amount;
    }

    public void Release(int amount, float now)
    {
        amount = Math.Min(amount, Held);
        if (amount < 1) return;
        (countFrom, countStart) = (OffChip(now), now);
        Held -= amount;
    }

    public void Clear() => (Held, countFrom, countStart) = (0, 0f, -1f);

    /// <summary>What is kept off the display at this moment. Asking after its time ends the count.</summary>
    public float OffChip(float now)
    {
        float share = (now - countStart) / CountSeconds;
        if (share >= 1f) (countStart, countFrom) = (-1f, Held);
        return Counting ? Maths.Lerp(countFrom, Held, Easing.OutCubic(share)) : Held;
    }

    public int Shown(int live, float now) => Math.Max(0, live - Maths.RoundToInt(OffChip(now)));
}
