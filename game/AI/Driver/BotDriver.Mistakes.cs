namespace Vantor.AI;

// What others may know of the driver's mistakes, and ask for.
public sealed partial class BotDriver
{
    CornerMistakes mistakes;

    public bool OpeningPending => mistakes.OpeningPending;
    public float MistakePaceMultiplier => mistakes.PaceMultiplier;
    public float MistakeTell01 => mistakes.Tell01;
    public bool ScrapeApproaching => mistakes.Scrapes && !car.IsWallScraping;
    public float ScrapeClearanceRelief => mistakes.Scrapes ? 0.75f : 0f;
    public string ActiveMistake => mistakes.ToString();

    /// <summary>The driver runs wide in the next real corner.</summary>
    public void RequestOpening() => mistakes.OpeningPending = true;

    /// <summary>A drift lead makes none of its mistakes before this road distance.</summary>
    public void SuppressPlannedMistakesBefore(float distance) => strategy.MistakesFrom = distance;

    public void ResetCornerMistakes()
    {
        mistakes = new CornerMistakes(car, trackData, strategy);
        hand = default;
    }
}
