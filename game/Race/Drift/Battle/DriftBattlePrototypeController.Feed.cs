using Vantor.UI.Hud;

namespace Vantor.Race;

// What the HUD is told in every frame.
public sealed partial class DriftBattlePrototypeController
{
    DriftBattleHud? subscribedHud;
    bool verdictShown;

    /// <summary>
    /// The HUD leaves after the player's run as at the finish of a race, and for the talk after the teacher's. It stays away until the cars
    /// stand ready for the next.
    /// </summary>
    public bool IsBetweenRuns => IsCovering
        || (!HasQuit && Phase is BattlePhase.Waiting or BattlePhase.AttemptLanding or BattlePhase.Retrying or BattlePhase.Verdict);

    static DriftBattleHud? Hud => RacingHudScreenView.Current?.DriftBattle;

    void FeedHud()
    {
        // All stands as it is until the cover hides it.
        if (HasQuit) return;
        bool shown = Phase != BattlePhase.Waiting && game is { CurrentState: GameState.Racing };
        zoneMesh?.SetVisible(shown);
        zoneMesh?.Tick(Time.Frame);
        if (Hud is not { } hud) return;
        Subscribe(hud);
        hud.SetShown(shown);
        if (!shown)
        {
            HideGauge(false);
            return;
        }
        hud.SetRivalName(RivalDriver?.DisplayName);
        hud.SetMatch(StretchIndex + 1, IsMatch ? stretches.Length : 0, PlayerStretchWins, RivalStretchWins);
        if (IsCovering) return;

        bool driving = Phase is BattlePhase.AttemptGrid or BattlePhase.Attempt
            || (Phase == BattlePhase.AttemptLanding && landingClock < RacingHudScreenView.FinishHudFadeSeconds);
        hud.SetWatching(WatchingRival, parked: !driving && !WatchingRival);
        HideGauge(!driving);
        DriftBattleRun run = WatchingRival ? rivalLive : Current.Player;
        hud.Follow(run, WatchingRival ? bot.OrNull()?.Car : player, isPlayers: !WatchingRival);
        FeedVerdict(hud);
    }

    void FeedVerdict(DriftBattleHud hud)
    {
        bool due = Phase == BattlePhase.Verdict;
        if (due == verdictShown) return;
        verdictShown = due;
        if (due) hud.ShowVerdict(ComposeVerdict());
        else hud.HideVerdict();
    }

    static void HideGauge(bool hidden) => RacingHudScreenView.Current?.SetGaugeHiddenForVerdict(hidden);

    void Subscribe(DriftBattleHud hud)
    {
        if (hud == subscribedHud) return;
        Unsubscribe();
        subscribedHud = hud;
        hud.RetryRequested += OnRetryPressed;
        hud.WatchRequested += OnWatchPressed;
    }

    void Unsubscribe()
    {
        subscribedHud?.RetryRequested -= OnRetryPressed;
        subscribedHud?.WatchRequested -= OnWatchPressed;
        subscribedHud = null;
    }

    void LetGoOfHud()
    {
        Unsubscribe();
        HideGauge(false);
    }
}
