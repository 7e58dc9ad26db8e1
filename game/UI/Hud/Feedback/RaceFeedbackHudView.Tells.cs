using Vantor.AI;
using Vantor.Audio;
using Vantor.Race;

namespace Vantor.UI.Hud;

// What the rival of a chase gives away about their duel: the screen's edge answers, and what decides it is also heard.
public sealed partial class RaceFeedbackHudView
{
    const float TellFlashSeconds = 0.35f;

    /// <summary>Every race drops the listeners of the one before.</summary>
    void HearRival()
    {
        IgnoreRival();
        RivalTells.OpeningForced += ShowOpening;
        RivalTells.TiringStarted += ShowWeakness;
        RivalTells.Spent += ShowWeakness;
        RivalTells.CounterattackStarted += ShowCounterattack;
    }

    void IgnoreRival()
    {
        RivalTells.OpeningForced -= ShowOpening;
        RivalTells.TiringStarted -= ShowWeakness;
        RivalTells.Spent -= ShowWeakness;
        RivalTells.CounterattackStarted -= ShowCounterattack;
    }

    void ShowOpening(BotDriver rival) => vignette.Flash(FeedbackTone.Good, TellFlashSeconds);

    void ShowWeakness(BotDriver rival)
    {
        vignette.Flash(FeedbackTone.Good, TellFlashSeconds);
        UIAudio.Play(UICue.RaceGood);
    }

    void ShowCounterattack(BotDriver rival)
    {
        vignette.Flash(FeedbackTone.Caution, TellFlashSeconds);
        UIAudio.Play(UICue.RaceAlert);
    }
}
