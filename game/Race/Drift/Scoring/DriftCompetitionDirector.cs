using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Online;

namespace Vantor.Race;

/// <summary>Runs a drift race against the board: the player's slides are scored, and a new best is kept with its ghost.</summary>
public sealed class DriftCompetitionDirector : RaceService<DriftCompetitionDirector>
{
    GameManager game;
    DriftRecordZoneRun? zoneRun;

    public static bool IsDriftCompetition => SelectionState.SelectedGameMode == GameMode.Drift && !StoryRaceContext.IsActive;

    /// <summary>The player's scorer in the last drift race; null after any other.</summary>
    public DriftCompetitionScorer? Scorer { get => field.OrNull(); private set; }

    /// <summary>What the last drift race against the board had to beat; 0 without a score.</summary>
    public int PreviousBest { get; private set; }

    protected override void OnEnable()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += OnContentSpawned;
        FinishLineTrigger.RunFinished += Settle;
    }

    protected override void OnDisable()
    {
        game?.ContentSpawned -= OnContentSpawned;
        FinishLineTrigger.RunFinished -= Settle;
    }

    void OnContentSpawned()
    {
        zoneRun.OrNull()?.Node.Destroy();
        (Scorer, zoneRun) = (null, null);
        if (!IsDriftCompetition || game.PlayerCar is not { } car) return;
        car.SetNitroEnabled(false);
        Scorer = car.Node.GetOrAdd<DriftCompetitionScorer>();
        Scorer.Configure(car, externalTick: DriftRecordZoneRun.Applies());
        if (DriftRecordZoneRun.Applies() && (zoneRun = DriftRecordZoneRun.Begin(car, Scorer, game.Track)) == null)
            Scorer.Configure(car, externalTick: false);
        Scorer.SetRunning(true);
    }

    /// <summary>From the line on the car is no longer in the player's hands, and the best is safe even if the game is closed there.</summary>
    void Settle()
    {
        if (Scorer is not { } scorer) return;
        scorer.SetRunning(false);
        if (!RecordsRaceContext.Active || VersusContext.IsActive)
        {
            Log.Info("[Records] Drift run finished outside Records: no drift record, no ghost, no upload.");
            return;
        }

        string key = RecordKey.Current(), carId = SelectionState.SelectedCar?.Id ?? "";
        int score = scorer.RunScore, best = PreviousBest = DriftRecords.BestScore(key, carId);
        Log.Info($"[Records] Drift run finished: track={key} car={carId.OrIfEmpty("<none>")} score={score} (banked {scorer.BankedTotal} + "
            + $"active {Maths.RoundToInt(scorer.ActiveScore)} + zones {scorer.ZoneBonus}) PB={best}");
        string? ghost = score > best && carId.Length > 0 ? KeepGhost(key, carId) : null;
        if (DriftRecords.SaveIfBest(key, carId, score, ghost))
        {
            Log.Info($"[Records] NEW drift personal best: {score} (previous {best}). It uploads only after PUBLISH.");
            StageRecordPublish.OfferDrift(key, carId, score);
        }
        else if (carId.Length == 0)
            Log.Warning("[Records] No car selected for this drift run: no record saved and nothing uploaded.");
        else
            Log.Info($"[Records] Drift score {score} does not beat the PB {best}: nothing to upload. Only a new per-car PB is ever submitted.");
    }

    /// <summary>Gives its id. A best without its own ghost must not keep an older run's.</summary>
    string? KeepGhost(string key, string carId)
    {
        if (GhostRecorder.Instance is { } recorder && recorder.SaveDriftGhost(key, carId, zoneRun.OrNull()?.FinishSplits()))
            return recorder.SavedGhostId;
        GhostRecorder.DeleteDriftGhost(key, carId);
        return null;
    }
}
