namespace Vantor.Vehicle;

/// <summary>Counts one rub along a wall once, although a rubbing car touches it only every other step.</summary>
public struct WallRub
{
    const float ReleaseSeconds = 0.1f;

    float heldFor;

    /// <summary>Call it in every step.</summary>
    public bool Begins(bool scraping, float dt)
    {
        bool begins = scraping && heldFor <= 0f;
        heldFor = scraping ? ReleaseSeconds : heldFor - dt;
        return begins;
    }
}
