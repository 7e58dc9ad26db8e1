/*
 * Numbers the interface's sounds in an order that UIAudio relies on, since Prepare counts up from
 * one cue to another and PlayNow tests for a range.
 */
namespace Vantor.Audio;

/// <summary>The sounds of the interface. Each is the clip of its name in "Sounds/cues.sounds".</summary>
public enum UICue
{
    Press, Release, Confirm, Back, TabLeft, TabRight, RouteSelected, ScreenOpen, ScreenClose, GarageEnter,
    Purchase, Equip, Denied, Milestone, LevelUp,
    /// <summary>
    /// A cue placed between RaceCount3 and RaceFinish plays through the sfx voices instead of the
    /// interface's own, so a new one belongs here only if it should do that.
    /// </summary>
    RaceCount3, RaceCount2, RaceCount1, RaceGo, RaceTick, RaceGood, RaceAlert, RaceFinish,
    Click, Focus, PageFlip, ToggleOn, ToggleOff, SliderStep, SliderLimit, Favourite, Inspect,
    PopupInfo, PopupNotice, PopupContext, PopupDismiss, PopupError,
    DialogueOpen, DialogueType, DialogueAdvance, DialogueClose,
    RewardReveal, SilverRelease, SilverTravel, SilverArrive, SilverBank, GoldRelease, GoldTravel, GoldArrive, GoldBank,
    XpStart, XpTick, XpFinish, MatchFound, MatchCancel, Place, Detailing,
    DriftScoreTick, DriftRating, DriftRatingTop, DriftStreakLost,
    VerdictWin, VerdictLoss, VerdictBest, StarCharge, StarSlam, StarLand, CountTick, CoinLand,
    PinClear, GateOpen, NextPinUnlock, MissionGain,
}
