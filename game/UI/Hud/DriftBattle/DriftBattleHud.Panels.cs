/*
 * Decides what follows an attempt and keeps it in step with the pause. ShowVerdict is the way in:
 * it leaves a finished match to the results, gives a decided stretch its card, and otherwise fills
 * the verdict. While the verdict is up, OnFrame calls PoseVerdict with unscaled time, so it also
 * moves under a pause. The card and the pause hide the same nodes through SetCovered, so whichever
 * closes must ask whether the other still needs the cover. BindVerdict has to run once, from
 * OnCreate, before a button can do anything.
 */
using Vantor.Audio;
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

// The panels after an attempt: the verdict, or the card of a stretch that is decided. After a match the results follow instead.
public sealed partial class DriftBattleHud
{
    const float VerdictSeconds = 0.35f, VerdictFadeSeconds = 0.18f, FlickerSeconds = 0.15f, FlickersPerSecond = 33f, FlickerAlpha = 0.35f;

    [Authored] OpacityGroup verdictRoot, verdictTitle;
    [Authored] ArcadeText verdictResult;
    [Authored] UiSoftRays verdictRays;
    [Authored] Node stretchCardRoot;
    [Authored] Text verdictScores, verdictFacts, retryLabel;
    [Authored] Button retryButton, watchButton, stretchNextButton, stretchRetryButton;
    [Authored] Text stretchTitle, stretchCaption, stretchYouPoints, stretchRivalName, stretchRivalPoints, stretchScore, stretchFacts;

    /// <summary>What a panel hides under itself.</summary>
    [Authored] Node[] hideUnderPanels = [];

    /// <summary>
    /// Only the nodes that were active when the cover came, so that lifting it does not show one
    /// that was off before.
    /// </summary>
    Node[] hiddenUnderPanel = [];
    float verdictAge;
    bool verdictWon, verdictTold;

    public bool StretchCardShown => stretchCardRoot.Active;

    public void ShowVerdict(in DriftBattleVerdict verdict)
    {
        EndCue();
        if (Battle is { MatchOver: true })
        {
            // Nothing opens here: OnFrame shows the results once FinishMayOpen holds, which waits
            // for a cutscene or dialogue to end. This test comes first, because a finished match
            // may also have its last stretch decided.
            finishPending = true;
            return;
        }
        if (Battle is { IsMatch: true, StretchDecided: true } battle)
        {
            ShowStretchCard(battle, verdict.Facts);
            return;
        }
        (verdictResult.Text, verdictResult.Accent) = (verdict.Result, verdict.Colour);
        (verdictScores.Value, verdictFacts.Value, retryLabel.Value) = (verdict.Scores, verdict.Facts, verdict.RetryText);
        (retryButton.Node.Active, watchButton.Node.Active) = (verdict.CanRetry, verdict.CanWatch);
        verdictRoot.Node.Active = true;
        (verdictAge, verdictRoot.Alpha, verdictWon, verdictTold) = (0f, 0f, verdict.Won, false);
        if (verdictWon) verdictRays.Show(verdict.Colour);
        else verdictRays.Hide();
        UIAudio.Play(verdictWon ? UICue.VerdictWin : UICue.VerdictLoss);
        // Posed at once, so that the title starts at 1.6 times its size with no alpha, not as the
        // last verdict left it.
        PoseVerdict(0f);
    }

    /// <summary>The word comes in as on the results of a race: it lands, and a win lights up like a sign.</summary>
    void PoseVerdict(float dt)
    {
        // It makes room for whoever talks about it, and comes back only if it has something left to ask.
        bool talked = StoryStates.DialoguePlaying;
        // Latches until the next ShowVerdict: a verdict without buttons stays faded out after the
        // talk, while one with a button fades in again.
        verdictTold |= talked && !retryButton.Node.Active && !watchButton.Node.Active;
        verdictRoot.Alpha = Maths.MoveTowards(verdictRoot.Alpha, talked || verdictTold ? 0f : 1f, dt / VerdictFadeSeconds);

        verdictAge += dt;
        float landed = Maths.Clamp01(verdictAge / VerdictSeconds);
        // OutBack runs past 1 before it settles, so the unclamped lerp lets the word shrink a
        // little below its size and spring back. A clamped one would lose that.
        verdictTitle.Node.SetFlatScale(Maths.LerpUnclamped(1.6f, 1f, Easing.OutBack(landed)));
        // Odd steps are dark: 0.15 s at 33 steps a second gives steps 0 to 4, so a win blinks
        // twice, in steps 1 and 3.
        bool dark = verdictWon && verdictAge < FlickerSeconds && Maths.FloorToInt(verdictAge * FlickersPerSecond) % 2 == 1;
        verdictTitle.Alpha = MathF.Min(1f, 2f * landed) * (dark ? FlickerAlpha : 1f);
    }

    public void HideVerdict()
    {
        // Results that were still waiting are dropped too. The card goes before the cover is
        // worked out again, and an open pause keeps its cover.
        verdictRoot.Node.Active = stretchCardRoot.Active = finishPending = false;
        SetCovered(IsPaused);
        wallFlyouts.Clear();
    }

    /// <param name="facts">What the run lacked, which whoever lost the stretch is told.</param>
    void ShowStretchCard(DriftBattlePrototypeController battle, string facts)
    {
        DriftBattleStretchRow row = battle.GetStretchRow(battle.StretchIndex);
        (stretchTitle.Value, stretchTitle.Color) = row.PlayerWon ? ("STRETCH WON", WonColor) : ("STRETCH LOST", RivalColor);
        stretchCaption.Value = $"STRETCH {row.Number} OF {battle.StretchCount}";
        (stretchYouPoints.Value, stretchRivalPoints.Value) = ($"{row.PlayerPoints}", $"{row.RivalPoints}");
        stretchRivalName.Value = RivalName.ToUpperInvariant();
        stretchFacts.Value = row.PlayerWon ? "" : facts;
        stretchScore.Value = $"{battle.PlayerStretchWins}-{battle.RivalStretchWins}";
        // The bar keeps these points, since PushScores leaves a battle's scores alone while the
        // card is shown.
        tugBar.SetScores(row.PlayerPoints, row.RivalPoints);
        HideCounts();
        SetCovered(true);
        stretchCardRoot.Active = true;
    }

    void BindVerdict()
    {
        retryButton.BindWithSound(() => RetryRequested.Raise());
        watchButton.BindWithSound(() => WatchRequested.Raise());
        stretchNextButton.BindWithSound(() => WhileRunning(static battle => battle.NextStretch()));
        stretchRetryButton.BindWithSound(() => WhileRunning(static battle => battle.RetryStretch()));
        verdictRoot.Node.Active = stretchCardRoot.Active = skipButton.Node.Active = false;
    }

    /// <summary>
    /// Looks up the battle at the tap, so handlers bound once do not hold on to an earlier one.
    /// Under a pause, or without a battle, the tap does nothing.
    /// </summary>
    void WhileRunning(Action<DriftBattlePrototypeController> act)
    {
        if (!IsPaused && Battle is { } battle) act(battle);
    }

    void SetCovered(bool covered) => Swap(ref hiddenUnderPanel, covered ? hideUnderPanels : []);
}
