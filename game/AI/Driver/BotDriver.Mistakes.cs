namespace Vantor.AI;

// What others may know of the driver's mistakes, and ask for.
public sealed partial class BotDriver
{
    public bool OpeningPending => Mistakes.OpeningPending;
    public float MistakePaceMultiplier => Mistakes.PaceMultiplier;
    public float MistakeTell01 => Mistakes.Tell01;
    public bool ScrapeApproaching => Mistakes.Scrapes && !car.IsWallScraping;
    public float ScrapeClearanceRelief => Mistakes.Scrapes ? 0.75f : 0f;
    public string ActiveMistake => Mistakes.ToString();

    /// <summary>The driver runs wide in the next real corner.</summary>
    public void RequestOpening() => Mistakes.OpeningPending = true;

    /// <summary>A drift lead makes none of its mistakes before this road distance.</summary>
    public void SuppressPlannedMistakesBefore(float distance) => Strategy.MistakesFrom = distance;

    public void ResetCornerMistakes()
    {
        Mistakes = new CornerMistakes(car, trackData, Strategy);
        hand = default;
    }
}
