using Vantor.Engine.UI;
using Vantor.Race;

namespace Vantor.UI.Hud;

// The panels after an attempt: the verdict, or the card of a stretch that is decided. After a match the results follow instead.
public sealed partial class DriftBattleHud
{
    [Authored] OpacityGroup verdictRoot;
    [Authored] Node stretchCardRoot;
    [Authored] Text verdictResult, verdictScores, verdictFacts, retryLabel;
    [Authored] Button retryButton, watchButton, stretchNextButton, stretchRetryButton;
    [Authored] Text stretchTitle, stretchCaption, stretchYouPoints, stretchRivalName, stretchRivalPoints, stretchScore;

    /// <summary>What a panel hides under itself.</summary>
    [Authored] Node[] hideUnderPanels = [];

    Node[] hiddenUnderPanel = [];

    public bool StretchCardShown => stretchCardRoot.Active;

    public void ShowVerdict(in DriftBattleVerdict verdict)
    {
        EndCue();
        if (Battle is { MatchOver: true })
        {
            finishPending = true;
            return;
        }
        if (Battle is { IsMatch: true, StretchDecided: true } battle)
        {
            ShowStretchCard(battle);
            return;
        }
        (verdictResult.Value, verdictResult.Color) = (verdict.Result, verdict.Colour);
        (verdictScores.Value, verdictFacts.Value, retryLabel.Value) = (verdict.Scores, verdict.Facts, verdict.RetryText);
        (retryButton.Node.Active, watchButton.Node.Active) = (verdict.CanRetry, verdict.CanWatch);
        verdictRoot.Node.Active = true;
    }

    public void HideVerdict()
    {
        verdictRoot.Node.Active = stretchCardRoot.Active = finishPending = false;
        SetCovered(IsPaused);
        wallFlyouts.Clear();
    }

    public void ShowStretchCard(DriftBattlePrototypeController battle)
    {
        DriftBattleStretchRow row = battle.GetStretchRow(battle.StretchIndex);
        (stretchTitle.Value, stretchTitle.Color) = row.PlayerWon ? ("STRETCH WON", WonColor) : ("STRETCH LOST", RivalColor);
        stretchCaption.Value = $"STRETCH {row.Number} OF {battle.StretchCount}";
        (stretchYouPoints.Value, stretchRivalPoints.Value) = ($"{row.PlayerPoints}", $"{row.RivalPoints}");
        stretchRivalName.Value = RivalName.ToUpperInvariant();
        stretchScore.Value = $"{battle.PlayerStretchWins}-{battle.RivalStretchWins}";
        tugBar.SetScores(row.PlayerPoints, row.RivalPoints);
        zoneCountText.Node.Active = matchText.Node.Active = false;
        SetCovered(true);
        stretchCardRoot.Active = true;
    }

    void BindVerdict()
    {
        retryButton.Clicked += () => RetryRequested.Raise();
        watchButton.Clicked += () => WatchRequested.Raise();
        stretchNextButton.Clicked += () => WhileRunning(static battle => battle.NextStretch());
        stretchRetryButton.Clicked += () => WhileRunning(static battle => battle.RetryStretch());
        verdictRoot.Node.Active = stretchCardRoot.Active = skipButton.Node.Active = false;
    }

    void WhileRunning(Action<DriftBattlePrototypeController> act)
    {
        if (!IsPaused && Battle is { } battle) act(battle);
    }

    void SetCovered(bool covered) => Swap(ref hiddenUnderPanel, covered ? hideUnderPanels : []);
}
