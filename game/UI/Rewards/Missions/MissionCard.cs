/*
 * Draws one mission and runs two short pops on it, one for the gain text and one for the stamp of
 * a finished mission. Begin resets the card, ShowProgress then paints it, and ShowGain and Stamp
 * set an age back to zero. Tick adds time to both ages and derives scales and alpha from them, so
 * the owner has to keep calling it while IsPopping is true.
 */
using Vantor.Audio;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>One of the day's missions on their screen: its bar, a way to swap it, and what a race has just added to it.</summary>
public sealed class MissionCard : Component
{
    const float PopSeconds = 0.3f, GainPop = 1.35f, CardPop = 1.07f, StampPop = 1.8f, StampOvershoot = 1.9f;

    [Authored] MissionBar missionBar;
    [Authored] Image icon;
    [Authored] Button rerollButton;
    [Authored] Text gainLabel;
    [Authored] OpacityGroup completeStamp;
    [Authored] Color openIconColor = MenuStyle.Accent, doneIconColor = new(0.525f, 0.902f, 0.635f);

    // Seconds since each appeared.
    float gainAge = PopSeconds, stampAge = PopSeconds;

    public UiRect Rect => Node.Rect();
    public Button RerollButton => rerollButton;
    public bool IsPopping => gainAge < PopSeconds || stampAge < PopSeconds;

    /// <summary>
    /// Hiding the gain label lets ShowGain work again, and the long Tick carries a pop that was cut
    /// short to its resting scale.
    /// </summary>
    public void Begin(DailyMissionDefinition? definition)
    {
        icon.Sprite = Assets.Load<Sprite>(IconOf(definition));
        gainLabel.Node.Active = completeStamp.Node.Active = false;
        Tick(PopSeconds);
    }

    public void ShowProgress(DailyMissionDefinition? definition, float progress, bool completed)
    {
        missionBar.ShowProgress(definition, progress, completed);
        (icon.Tint, completeStamp.Node.Active) = (completed ? doneIconColor : openIconColor, completed);
    }

    public void OfferReroll(bool shown) => rerollButton.Node.Active = shown;

    /// <summary>It pops in the first time only.</summary>
    public void ShowGain(string text)
    {
        // The roll calls this frame after frame, so the label's own active state tells whether the
        // pop and its sound are spent.
        if (gainLabel.Node.Active) return;
        UIAudio.Play(UICue.MissionGain);
        (gainLabel.Value, gainLabel.Node.Active, gainAge) = (text, true, 0f);
    }

    public void Stamp()
    {
        stampAge = 0f;
        // Applies the first pose at once, alpha 0 and scale 1.8, or the stamp would keep its
        // resting look until the next Tick.
        Tick(0f);
    }

    public void Tick(float deltaTime)
    {
        (gainAge, stampAge) = (gainAge + deltaTime, stampAge + deltaTime);
        float stamped = Maths.Clamp01(stampAge / PopSeconds);
        gainLabel.Node.SetFlatScale(Maths.Lerp(GainPop, 1f, Easing.OutCubic(gainAge / PopSeconds)));
        Node.SetFlatScale(Maths.Lerp(CardPop, 1f, Easing.OutCubic(stamped)));
        // Passes 1 after a third of the pop, 0.1 s, while the scale is still settling.
        completeStamp.Alpha = 3f * stamped;
        completeStamp.Node.SetFlatScale(Maths.LerpUnclamped(StampPop, 1f, Easing.OutBack(stamped, StampOvershoot)));
    }

    static string IconOf(DailyMissionDefinition? definition) => definition?.Objective switch
    {
        DailyMissionObjective.DistanceDriven => "UI/Signs/distance",
        DailyMissionObjective.ActiveDrivingTime => "UI/Icons/clock",
        DailyMissionObjective.DriftDistance => "UI/Signs/pin_drift",
        DailyMissionObjective.ValidDrifts => "UI/Signs/drifts",
        null => "UI/Signs/empty",
        _ => "UI/Icons/flag",
    };
}
