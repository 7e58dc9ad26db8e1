/*
 * Draws one mission as a name, a counter, a reward and a fill. Show unpacks a stored entry for
 * ShowProgress, which can also be called directly with a rolling count, and a missing mission ends
 * in ShowUnavailable. The last definition and completion are remembered, so that the name and
 * reward are rebuilt when one of them changes, while the counter and fill are set on every call.
 */
namespace Vantor.UI.Widgets;

/// <summary>One daily mission as a bar: what to do, how far it is, and the spins that it pays.</summary>
public sealed class MissionBar : Component
{
    [Authored] Text nameLabel, progressLabel, rewardLabel;
    [Authored] Graphic fill;
    [Authored] Node doneTick;
    [Authored] string completedPrefix = "✓ ", unavailableLabel = "NO MISSION";
    [Authored] bool upperCaseName = true, hideCounterWhenDone;
    [Authored] Color barColor = new(0.388f, 0.843f, 1f), completedBarColor = new(0.525f, 0.902f, 0.635f);
    [Authored] Color labelColor = new(0.957f, 0.973f, 1f), completedLabelColor = new(0.525f, 0.902f, 0.635f);
    [Authored] Color completedProgressColor = new(0.043f, 0.114f, 0.086f);
    [Authored] Color mutedLabelColor = new(0.498f, 0.569f, 0.659f), completedRewardColor = new(0.498f, 0.569f, 0.659f);

    (DailyMissionDefinition Mission, bool Completed) shown;

    /// <summary>
    /// A definition without an entry is passed on as null, so it shows as no mission and not as one
    /// at 0.
    /// </summary>
    public void Show(DailyMissionDefinition? definition, DailyMissionProgressData? entry) =>
        ShowProgress(entry == null ? null : definition, entry?.progress ?? 0f, entry?.completed ?? false);

    public void ShowUnavailable()
    {
        // Clearing the memory makes the next mission write its words again over the unavailable
        // label, even if it is the same one as before.
        shown = default;
        Paint(nameLabel, unavailableLabel, mutedLabelColor);
        Paint(progressLabel, "", mutedLabelColor);
        Paint(rewardLabel, "", mutedLabelColor);
        ShowFill(0f, completed: false);
    }

    public void ShowProgress(DailyMissionDefinition? definition, float progress, bool completed)
    {
        if (definition == null)
        {
            ShowUnavailable();
            return;
        }

        // A bar that rolls comes here in every frame, and only its count changes.
        if (shown != (definition, completed)) ShowWords(definition, completed);
        shown = (definition, completed);
        string counter = completed && hideCounterWhenDone ? "" : DailyMissionFormat.Progress(progress, definition);
        Paint(progressLabel, counter, completed ? completedProgressColor : labelColor);
        ShowFill(DailyMissionFormat.Fraction01(progress, definition), completed);
    }

    void ShowWords(DailyMissionDefinition definition, bool completed)
    {
        // The prefix is joined on before the upper-casing, so letters in it are raised as well.
        string name = (completed ? completedPrefix : "") + definition.Description;
        int spins = DailyMissions.WheelSpinRewardFor(definition.Tier);
        // Below one spin the label stays empty and does not read ×0.
        string reward = spins < 1 ? "" : $"<sprite name=\"wheel_spin\" tint=1><size=85%>×{spins}</size>";
        Paint(nameLabel, upperCaseName ? name.ToUpperInvariant() : name, completed ? completedLabelColor : labelColor);
        Paint(rewardLabel, reward, completed ? completedRewardColor : labelColor);
    }

    /// <summary>
    /// A label that is null is passed over.
    /// </summary>
    static void Paint(Text label, string text, Color color)
    {
        label?.Value = text;
        label?.Color = color;
    }

    void ShowFill(float share, bool completed)
    {
        doneTick.Active = completed;
        BarFill.SetShare(fill, share, hideWhenEmpty: true);
        fill.Color = completed ? completedBarColor : barColor;
        fill.Node.Get<Glow>()?.Color = fill.Color;
    }
}
