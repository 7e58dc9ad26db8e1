/*
 * Fills and shows the result card, and passes its buttons on to the run. Bind must come first to
 * supply the three actions; until then a press does nothing. ShowResult clears the rest of the HUD
 * through HideAll before it writes the card, and OnFrame lets the back key leave while the card is
 * up.
 */
using Vantor.Audio;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.Story;

// The card that ends a run which never reaches the results screen.
public sealed partial class PartsRunHud
{
    static readonly Color VerdictWin = new(0.357f, 0.847f, 1f), VerdictLoss = new(1f, 0.36f, 0.54f);

    [Authored] Node resultRoot;
    [Authored] ArcadeText resultTitle, resultVerdict;
    [Authored] Node[] resultRows = [];
    [Authored] Text[] resultRowLabels = [], resultRowValues = [];
    [Authored] Node rewardRoot, rewardStar;
    [Authored] Text rewardLabel;
    [Authored] Button retryButton, restartButton, exitButton;
    [Authored] Text retryLabel, restartLabel, exitLabel;

    Action retry, restart, exit;

    public void Bind(Action onRetry, Action onRestart, Action onExit)
    {
        (retry, restart, exit) = (onRetry, onRestart, onExit);
        HideAll();
    }

    public void ShowResult(ResultView view)
    {
        // This comes before the card is filled, since HideAll switches the result root off as
        // well.
        HideAll();
        (resultRoot.Active, resultTitle.Text, resultVerdict.Text) = (true, view.Title, view.Verdict);
        resultVerdict.Node.Get<Graphic>()?.Tint = view.Delivered ? VerdictWin : VerdictLoss;
        ShowRow(0, view.Row1Label, view.Row1Value);
        ShowRow(1, view.Row2Label, view.Row2Value);
        ShowRow(2, view.Row3Label, view.Row3Value);

        // Two stars with a reward of "500" give "+2   500", and without a reward the trailing
        // spaces are trimmed to leave "+2". With neither, the text is empty and the whole reward
        // block is hidden.
        rewardLabel.Value = view.Stars > 0 ? $"+{view.Stars}   {view.Reward}".TrimEnd() : view.Reward ?? "";
        (rewardRoot.Active, rewardStar.Active) = (rewardLabel.Value != "", view.Stars > 0);
        (retryLabel.Value, exitLabel.Value, restartLabel.Value) = (view.Primary ?? "", view.Secondary ?? "", view.Tertiary ?? "");
        (exitButton.Node.Active, restartButton.Node.Active) = (view.Secondary != null, view.Tertiary != null);
    }

    public void OnRetry() => retry?.Invoke();

    public void OnRestart() => restart?.Invoke();

    public void OnExit() => exit?.Invoke();

    protected override void OnCreate()
    {
        foreach (Button button in (Button[])[retryButton, restartButton, exitButton]) UIAudio.AddClickSound(button);
    }

    protected override void OnFrame()
    {
        // Back takes the same way as the exit button, even on a card whose Secondary is null and
        // which therefore hides that button.
        if (resultRoot.Active && MenuNavigator.BackPressedThisFrame()) OnExit();
    }

    void ShowRow(int index, string label, string value)
    {
        resultRows[index].Active = !string.IsNullOrEmpty(label);
        (resultRowLabels[index].Value, resultRowValues[index].Value) = (label ?? "", value ?? "");
    }

    /// <summary>A row without a label, and a button without a text, are left out.</summary>
    public struct ResultView
    {
        /// <summary>
        /// Fields that a caller leaves out are null, zero or false, so a card with a single row
        /// needs to set only that row.
        /// </summary>
        public string Title, Verdict;
        public bool Delivered;
        public string Row1Label, Row1Value, Row2Label, Row2Value, Row3Label, Row3Value;
        public int Stars;
        public string Reward, Primary, Secondary, Tertiary;
    }
}
