/*
 * Builds the text of two mission popups and passes it to PopupService. Show lists today's
 * missions, one Block each, and ShowPendingCompletions lists the notices that wait, one Line each,
 * with a total where it helps.
 */
using Vantor.UI.Popups;

namespace Vantor.UI.Rewards;

/// <summary>Today's missions, or those just completed, as a plain list in a popup.</summary>
public static class DailyMissionPopup
{
    public const string DailyContentPath = "UI/Menu/Popups/DailyMissionPopupContent";

    /// <summary>
    /// Tab starts a second column at 67% of the width, so a row is a label, Tab and a value.
    /// </summary>
    const string Label = "#7F91A8", Open = "#63D7FF", Done = "#86E6A2", Description = "#F4F8FF", Reward = "#D9E4EE", Tab = "<pos=67%>";

    public static void Show(Action? openDriverData = null)
    {
        if (PopupService.Instance is not { } popups) return;
        if (Assets.Load<Template>(DailyContentPath) is not { } content)
        {
            Log.Error($"Daily mission popup content is missing at {DailyContentPath}.");
            return;
        }

        // Written once into the text, so the time left stands as it was when the popup opened.
        string clock = Ink(Label, "RESETS IN " + DailyMissionFormat.TimeLeft(DailyMissions.TimeUntilReset));
        string text = $"<align=left>{clock}\n\n{string.Concat(DailyMissions.State.missions.Select(Block))}</align>";
        PopupButtonDefinition[] buttons = openDriverData == null ? [new("Close")] : [new("Driver Data", _ => openDriverData()), new("Close")];
        popups.Show(new PopupRequest("Daily Missions", text, buttons, contentPrefab: content));
    }

    public static void ShowPendingCompletions(Template? content = null)
    {
        // The pattern needs at least one notice, so null and an empty list both end here without a
        // popup.
        if (DailyMissions.ConsumePendingNotices() is not [_, ..] notices) return;
        PopupService.Instance.Show(new PopupRequest("Mission Complete", CompletionsText(notices), [new("Continue")], contentPrefab: content));
    }

    internal static string CompletionsText(List<DailyMissions.CompletionNotice> notices)
    {
        // Only regular spins are added up, and only from two notices on, as one would just repeat
        // its line: 1 and 2 spins give a total of +3 SPINS.
        var regular = notices.FindAll(notice => notice.BonusType == WheelSpinType.Regular);
        string total = regular.Count < 2 ? "" : $"\n{Ink(Label, "TOTAL")}{Tab}{Ink(Done, Spins(regular.Sum(notice => notice.WheelSpins)))}";
        return $"<align=left>{string.Concat(notices.Select(Line))}{total}</align>";
    }

    static string Line(DailyMissions.CompletionNotice notice)
    {
        string gain = notice.BonusType == WheelSpinType.Regular
            ? Spins(notice.WheelSpins)
            : $"+{notice.WheelSpins} {WheelSpinWallet.NameOf(notice.BonusType)}";
        return $"{Ink(Description, notice.Description)}{Tab}{Ink(Done, gain)}\n";
    }

    static string Block(DailyMissionProgressData mission)
    {
        // A mission whose definition is not found adds nothing to the list, and the others still
        // show.
        if (DailyMissionGenerator.Find(mission.definitionId) is not { } definition) return "";
        string progress = DailyMissionFormat.Progress(mission.progress, definition);
        string status = mission.completed ? Ink(Done, "COMPLETE") : Ink(Open, progress);
        return $"{Ink(Label, $"{definition.Tier} MISSION".ToUpperInvariant())}{Tab}{status}\n"
            + $"{Ink(Description, definition.Description)}\n"
            + $"{Ink(Label, progress)}{Tab}{Ink(Reward, Spins(DailyMissions.WheelSpinRewardFor(definition.Tier)))}\n\n";
    }

    static string Spins(int count) => count == 1 ? "+1 SPIN" : $"+{count} SPINS";

    static string Ink(string colour, string text) => $"<color={colour}>{text}</color>";
}
