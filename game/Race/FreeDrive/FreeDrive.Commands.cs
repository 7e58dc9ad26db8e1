/*
 * Turns key presses and pad buttons into the commands of a free drive. A new stage or car goes
 * through Start with a changed copy of Setup, while hour and weather only pass new conditions to
 * ChangeConditions.
 */
namespace Vantor.Race;

// What the player can do besides driving. The screen's buttons call these too.
public sealed partial class FreeDrive
{
    bool pausedByPlayer;

    /// <summary>
    /// Time is also held by GameManager, for instance when the window loses focus in a run, without
    /// the player's own flag being set.
    /// </summary>
    public bool IsPaused => pausedByPlayer || Time.Held;

    public void Restart() => Start(Setup);

    public void NextStage() => Start(Setup.WithNextStage());

    public void NextCar() => Start(Setup.WithNextCar());

    public void NextHour() => ChangeConditions(Setup.WithNextHour().Conditions);

    public void SwitchWeather() => ChangeConditions(Setup.WithOtherWeather().Conditions);

    public void SwitchView() => chaseCamera.CycleView();

    public void SwitchPause()
    {
        if (manager.FinishPresentationActive) return;
        pausedByPlayer = !pausedByPlayer;
        Time.Scale = pausedByPlayer ? 0f : 1f;
        AudioListener.Paused = pausedByPlayer;
    }

    protected override void OnFrame()
    {
        // Ignores input, pause included, until there is a setup and its spawn is over.
        if (Setup == null || manager.SpawnInProgress) return;
        if (Asked(Key.R, PadButton.Back)) Restart();
        if (Asked(Key.N, PadButton.Right)) NextStage();
        if (Asked(Key.C, PadButton.Left)) NextCar();
        if (Asked(Key.T, PadButton.Up)) NextHour();
        if (Asked(Key.Y, PadButton.Down)) SwitchWeather();
        if (Asked(Key.V, PadButton.North)) SwitchView();
        if (Asked(Key.Escape, PadButton.Start)) SwitchPause();
    }

    static bool Asked(Key key, PadButton button) => Input.WasPressed(key) || Input.WasPressed(button);
}
