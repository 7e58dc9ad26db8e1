/*
 * Shows one finisher's rank, name and time, with "DRIVER" for a blank name; Bind leaves the own
 * mark alone, so callers set IsOwn at each rebinding.
 */
namespace Vantor.UI.Online;

/// <summary>A place among yesterday's ten best.</summary>
public sealed class DailyRaceLeaderboardRowView : Component
{
    [Authored] Text rankLabel, playerLabel, timeLabel;
    [Authored] Node ownMark;

    public bool IsOwn { set => ownMark.Active = value; }

    public void Bind(long rank, string? player, string time)
    {
        (rankLabel.Value, timeLabel.Value) = ($"{rank:N0}.", time);
        DriverNameText.Show(playerLabel, string.IsNullOrWhiteSpace(player) ? "DRIVER" : DriverNameText.Of(player));
    }
}
