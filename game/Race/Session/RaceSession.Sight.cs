namespace Vantor.Race;

// A car that was far ahead or behind may come round the next bend.
public sealed partial class RaceSession
{
    const float ReadyEverySeconds = 3f;

    readonly List<MeshRenderer> carParts = [];
    int carsKept;
    float readyAt;

    /// <summary>Under the cover: works out what a car needs in its first step, which a scene before the race would put off until GO.</summary>
    public void ReadyCars()
    {
        foreach (Entrant entrant in entrants) _ = entrant.Car.OrNull()?.AdaptiveTrackSpeedProfile;
        ChaseSessionDirector.Instance?.ReadyRoster();
    }

    void KeepCarsReady()
    {
        if (!HasOpponents || Time.UnscaledNow < readyAt) return;
        readyAt = Time.UnscaledNow + ReadyEverySeconds;
        if (carsKept != entrants.Count)
        {
            carsKept = entrants.Count;
            carParts.Clear();
            foreach (Entrant entrant in entrants)
                if (entrant.Car.OrNull() is { } car) carParts.AddRange(car.Node.FindAllInChildren<MeshRenderer>());
        }
        Graphics.KeepReady(carParts);
    }
}
