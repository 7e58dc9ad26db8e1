namespace Vantor.UI.Online;

/// <summary>One bracket of the day's prizes: its share of the field, what it pays, and the time that is needed now.</summary>
public sealed class DailyTierCardView : Component
{
    [Authored] string bracket = "";
    [Authored] Look normalLook = new(), mineLook = new();
    [Authored] Graphic rim, fill;
    [Authored] Text percentLabel, rewardLabel;
    [Authored(Optional = true)] Text timeLabel;
    [Authored(Optional = true)] Node youTag;

    /// <summary>The colours of a card.</summary>
    public sealed class Look
    {
        public Color rim = Color.White, fill = Color.White, percent = Color.White;
    }

    /// <summary>As the server names it, such as "top_10".</summary>
    public string Bracket => bracket;

    public Color LineColor => normalLook.rim;

    public void Bind(string name, string reward, int cutoffMs, bool mine)
    {
        Look look = mine ? mineLook : normalLook;
        (rim.Color, fill.Color, percentLabel.Color) = (look.rim, look.fill, look.percent);
        (percentLabel.Value, rewardLabel.Value) = (name, reward);
        timeLabel?.Value = cutoffMs < 1 ? "--" : DailyRaceEntryFlow.FormatTimeHundredths(cutoffMs);
        youTag?.Active = mine;
    }
}
