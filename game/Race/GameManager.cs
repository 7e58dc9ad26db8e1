using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

public enum GameState { Loading, Racing, Finished }

/// <summary>Knows how far the race has come and which car is the player's.</summary>
public sealed partial class GameManager : Component
{
    /// <summary>Raised once a run's car and road exist.</summary>
    public event Action ContentSpawned;

    public static GameManager Instance { get; private set; }

    public GameState CurrentState { get; set; }

    /// <summary>While either is set, cars that are held on the grid blip their engines.</summary>
    public bool CountdownActive { get; set; }
    public bool IntroRevsActive { get; set; }

    /// <summary>Null once the car is destroyed.</summary>
    public CarController_V2 PlayerCar { get => field.OrNull(); set; }

    public RaceTrack Track { get => field.OrNull(); private set; }

    /// <summary>Takes over the car and road of a run, and tells whoever follows them.</summary>
    public void Adopt(CarController_V2 car, RaceTrack track)
    {
        (PlayerCar, Track) = (car, track);
        ContentSpawned.Raise();
    }

    protected override void OnCreate()
    {
        if (Instance.IsAlive()) Destroy();
        else Instance = this;
    }

    protected override void OnDestroy()
    {
        if (Instance == this) Instance = null;
    }
}
