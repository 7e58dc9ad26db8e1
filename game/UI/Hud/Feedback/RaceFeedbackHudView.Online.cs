using Vantor.Race;

namespace Vantor.UI.Hud;

// A race between two: news of the other player, each told once, and the deadline after his finish.
public sealed partial class RaceFeedbackHudView
{
    const float FinishCountdownSeconds = 10f;

    (bool ConnectionLost, bool RivalLeft, bool RivalFinished) online;

    /// <param name="stillRacing">The player has neither crossed the line nor got a result, and looks at the road.</param>
    /// <param name="finishTimeRemaining">Below 0 without a deadline.</param>
    internal void TickOnlineHeadToHead(bool stillRacing, bool connectionLost, bool rivalLeft, bool rivalFinished, float finishTimeRemaining)
    {
        if (stillRacing) AnnounceOnlineNews(connectionLost, rivalLeft, rivalFinished);
        if (stillRacing && finishTimeRemaining is > 0f and <= FinishCountdownSeconds)
            banner.ShowCountdown(WholeSeconds(finishTimeRemaining), "FINISH OR LOSE", FeedbackTone.Critical, tick: true);
        else banner.EndCountdown();
    }

    void AnnounceOnlineNews(bool connectionLost, bool rivalLeft, bool rivalFinished)
    {
        if (IsNews(connectionLost, ref online.ConnectionLost)) Announce("CONNECTION LOST", "FINISH THE RUN", FeedbackTone.Caution, 2f);
        else if (IsNews(rivalLeft, ref online.RivalLeft)) Announce("RIVAL LEFT", "DRIVE IT HOME", FeedbackTone.Good, 2f);
        else if (IsNews(rivalFinished, ref online.RivalFinished))
            Announce("RIVAL FINISHED", "THE CLOCK IS RUNNING", FeedbackTone.Danger, 1.6f);
    }

    static bool IsNews(bool happened, ref bool told)
    {
        bool news = happened && !told;
        told |= happened;
        return news;
    }
}
