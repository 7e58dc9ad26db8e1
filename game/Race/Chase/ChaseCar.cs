using Vantor.AI;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>One rival of a chase, from the roster through its duel until it has faded, and the orders that its driver is given.</summary>
public sealed class ChaseCar(CarController_V2 car, BotDriver bot, BotDriverDefinition driver)
{
    public CarController_V2 Car => car;
    public BotDriver Bot => bot;
    public bool Usable => car.IsAlive();

    /// <summary>It came from the roster, and is parked rather than destroyed once it is caught.</summary>
    public bool Pooled { get; set; }
    public Entrant? Entrant { get; private set; }

    // Only while it fades; the start is in real time.
    public CarDissolve Dissolve { get; set; }
    public float FadeStart { get; set; }

    public static ChaseCar? Spawn(
        BotDriverDefinition? template, CarDefinition? model, int rivalNumber, float distance, RaceDifficultyProfile profile)
    {
        if (template == null || model is not { HasTemplate: true }) return null;
        BotDriverDefinition driver = BuildRuntimeDriver(template, rivalNumber);
        if (RaceSession.Instance?.SpawnBot(driver, model, distance, profile) is { } bot) return new ChaseCar(bot.Car, bot, driver);
        driver.Destroy();
        return null;
    }

    /// <summary>Sets it off at a place and a speed, as one of the field.</summary>
    public void Launch(int rivalNumber, float distance, float speed, float capResponse)
    {
        car.Node.Active = true;
        car.TeleportToDistance(distance, speed);
        car.SetFrozen(false);
        bot?.SetRaceActive(true);
        bot?.SetPaceScriptEnabled(false);
        car.BeginNitroRace();
        CapSpeed(speed, capResponse);
        Entrant = RaceSession.Instance?.RegisterDynamicEntrant(car, bot, $"RIVAL {rivalNumber:00}");
    }

    public void CapSpeed(float speed, float response) => bot?.SetRendezvousSpeedCap(speed, response);

    public void ClearSpeedCap() => bot?.ClearRendezvousSpeedCap();

    public void SetPower(float multiplier) => bot?.SetModeDrivePowerMultiplier(multiplier);

    public void SetPerformance(float power, float corner, float top) => bot?.SetModePerformanceMultipliers(power, corner, top);

    public void LeaveOpening()
    {
        bot?.RequestOpening();
        RivalTells.RaiseOpeningForced(bot!);
    }

    public void AnswerNitro() => bot?.NitroPilot?.RequestAnswer();

    public void Park()
    {
        FinishStage.StopDriver(car);
        car.Node.Active = false;
    }

    public void LeaveField()
    {
        RaceSession.Instance?.UnregisterDynamicEntrant(Entrant);
        Entrant = null;
    }

    public void Release()
    {
        LeaveField();
        car.OrNull()?.Node.Destroy();
        driver?.Destroy();
    }

    static BotDriverDefinition BuildRuntimeDriver(BotDriverDefinition template, int rivalNumber)
    {
        BotDriverDefinition copy = Authoring.Copy(template);
        copy.Name = $"ChaseRival_{rivalNumber:00}";
        if (template.IsGenerated) copy.AdoptGeneratedRuntime(template);
        copy.ConfigureChaseRuntime(rivalNumber, rename: !template.IsGenerated);
        return copy;
    }
}
