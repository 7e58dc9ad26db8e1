/*
 * Shows one message at a time on a single card. Show only queues; Animate, needed every frame,
 * presents the next message once the card is free, plays its entrance, waits out its hold, fades
 * it and hides the card. ShowCountdown skips the queue and overwrites what is on the card, and
 * queued messages wait until the countdown has faded. Both ways meet in Reveal, which writes the
 * texts and makes the card visible.
 */
using Vantor.Audio;
using Vantor.Race;

namespace Vantor.UI.Hud;

/// <summary>The one banner of a race: short messages in turn, or a countdown that takes it over.</summary>
public sealed class AlertBanner : Component
{
    /// <summary>A terminal message drops all others.</summary>
    public enum Priority { Note, State, Terminal }

    const float GentleSeconds = 0.2f, GentleRise = 24f, GentleScale = 0.04f, UsualPop = 0.35f, ShortestHold = 0.2f, NoHold = -1f;
    const float PopInSeconds = 0.3f, PopFrom = 1.7f, PopDip = 0.9f, PopSlamShare = 0.5f, PopFadeInShare = 0.3f;
    const float PopRise = 14f, PopRiseSeconds = 1.6f, PopOutGrow = 0.3f;

    static readonly Color TitleFace = new(0.94f, 0.97f, 1f);

    [Authored] UiRect card;
    [Authored] OpacityGroup group;
    [Authored] Text titleLabel, detailLabel;
    [Authored] Glow titleGlow;
    [Authored] Canvas sortingCanvas;
    [Authored] float popSeconds = 0.16f, fadeSeconds = 0.3f;
    [Authored] int maximumQueued = 3;

    readonly List<Message> queue = [];
    bool countdownActive, gentle, wordPop;
    /// <summary>
    /// popT runs from 0 to 1 over the entrance. fadeT is 1 when no fade is running, and setting it
    /// to 0 starts one. A negative holdUntil means that no time is set for the end.
    /// </summary>
    float popT = 1f, fadeT = 1f, holdUntil = NoHold, presentedAt;
    FeedbackTone activeTone;

    public readonly record struct Message(string Title, string? Detail, FeedbackTone Tone, Priority Rank, float Hold);

    public bool IsShowing { get; private set; }

    bool IsFading => fadeT < 1f;

    /// <summary>A title that is showing or waiting already is dropped.</summary>
    public void Show(string title, string? detail, FeedbackTone tone, Priority rank, float holdSeconds)
    {
        if (string.IsNullOrEmpty(title) || (IsShowing && titleLabel.Value == title) || queue.Exists(other => other.Title == title)) return;
        var message = new Message(title, detail, tone, rank, holdSeconds);
        if (rank == Priority.Terminal)
        {
            // Earlier terminal messages stay, but behind this one. Hiding the card frees it, so
            // the next Animate presents the message at once.
            queue.RemoveAll(static other => other.Rank != Priority.Terminal);
            queue.Insert(0, message);
            HideImmediate();
            return;
        }
        queue.Add(message);
        // The oldest waiting message makes room: with a maximum of 3, a fourth pushes out the
        // first.
        if (queue.Count > maximumQueued) queue.RemoveAt(0);
    }

    /// <summary>Call it every frame until <see cref="EndCountdown"/>.</summary>
    /// <param name="tick">Each new title sounds an alert.</param>
    public void ShowCountdown(string title, string detail, FeedbackTone tone, bool tick)
    {
        // Called every frame, so only a changed title, such as 9 becoming 8, restarts the pop and
        // sounds the tick. The first test covers a normal message that happens to show the same
        // title.
        if (!countdownActive || titleLabel.Value != title)
        {
            popT = 0f;
            if (tick) UIAudio.Play(UICue.RaceAlert);
        }
        (countdownActive, wordPop, holdUntil) = (true, false, NoHold);
        // Also cancels a fade that is under way. The hold was cleared above, or that of the
        // message taken over would end the countdown.
        Reveal(title, detail, tone);
    }

    public void EndCountdown()
    {
        // Callers may do this every frame: without a countdown nothing changes, and a normal
        // message keeps its hold.
        if (countdownActive) (countdownActive, fadeT) = (false, 0f);
    }

    /// <summary>A softer entrance, for lessons.</summary>
    public void SetGentle(bool value) => (gentle, card.Position) = (value, Vector2.Zero);

    /// <summary>
    /// Leaves the queue alone, so waiting messages still get their turn; ResetState drops them as
    /// well.
    /// </summary>
    public void HideImmediate()
    {
        IsShowing = false;
        countdownActive = false;
        fadeT = 1f;
        popT = 1f;
        holdUntil = NoHold;
        group.Alpha = 0f;
        Pose(1f, 0f);
        card.Node.Active = false;
    }

    public void ResetState()
    {
        queue.Clear();
        HideImmediate();
    }

    /// <summary>Drops what waits, and lets what shows fade.</summary>
    public void Leave()
    {
        queue.Clear();
        // A fade already running goes on, since starting it again would jump back to full opacity.
        if (IsShowing && !IsFading) (countdownActive, holdUntil, fadeT) = (false, NoHold, 0f);
    }

    public void Animate(float unscaledDeltaTime)
    {
        if (!IsShowing && queue.Count > 0) Present();
        if (!IsShowing) return;
        popT = MathF.Min(1f, popT + unscaledDeltaTime / (wordPop ? PopInSeconds : gentle ? GentleSeconds : popSeconds));
        // Squared, so the card moves fast at first and settles slowly. Halfway, left is 0.25: the
        // usual scale is 1.0875, and the gentle one 1.01 at a height of -6.
        float left = Maths.Square(1f - popT);
        if (wordPop) Pose(WordScale(), PopRise * Easing.OutQuad((Time.UnscaledNow - presentedAt) / PopRiseSeconds));
        else if (gentle) Pose(1f + GentleScale * left, -GentleRise * left);
        else Pose(1f + UsualPop * left, 0f);
        titleLabel.Tint = FeedbackPalette.WithPulse(TitleFace, activeTone, 1f);

        // Clearing the hold makes this happen once. Otherwise fadeT would return to 0 every frame
        // and the fade would never end.
        if (holdUntil >= 0f && Time.UnscaledNow >= holdUntil) (holdUntil, fadeT) = (NoHold, 0f);
        if (!IsFading)
        {
            // A word's alpha reaches 1 at popT 0.3, which is 0.09 seconds in.
            group.Alpha = wordPop ? popT / PopFadeInShare : gentle ? popT : 1f;
            return;
        }
        fadeT = MathF.Min(1f, fadeT + unscaledDeltaTime / fadeSeconds);
        group.Alpha = 1f - fadeT;
        // fadeT was below 1 above, so reaching 1 here means the fade is complete.
        if (!IsFading) HideImmediate();
    }

    protected override void OnCreate() => HideImmediate();

    // A single word slams in, overshoots and settles; it swells as it fades.
    float WordScale()
    {
        float scale = popT < PopSlamShare
            ? Maths.Lerp(PopFrom, PopDip, Easing.InQuad(popT / PopSlamShare))
            : Maths.Lerp(PopDip, 1f, Easing.OutQuad(Maths.InverseLerp(PopSlamShare, 1f, popT)));
        // The growth multiplies the settled scale, so a word leaves at 1.3 times its size.
        return IsFading ? scale * (1f + PopOutGrow * Easing.OutQuad(fadeT)) : scale;
    }

    void Pose(float scale, float height) => (card.Node.LocalScale, card.Position) = (new Vector3(scale), new Vector2(0f, height));

    void Present()
    {
        // Needs a message in the queue, which Animate checks first.
        Message message = queue[0];
        queue.RemoveAt(0);
        (popT, wordPop, presentedAt) = (0f, string.IsNullOrEmpty(message.Detail), Time.UnscaledNow);
        // Counts from the start of the entrance. A hold of 0 or less still gives 0.2 seconds.
        holdUntil = presentedAt + MathF.Max(ShortestHold, message.Hold);
        Reveal(message.Title, message.Detail, message.Tone);
        UIAudio.Play(message.Tone switch
        {
            FeedbackTone.Good or FeedbackTone.Triumph => UICue.RaceGood,
            FeedbackTone.Danger or FeedbackTone.Critical => UICue.RaceAlert,
            _ => UICue.RaceTick,
        });
    }

    void Reveal(string title, string? detail, FeedbackTone tone)
    {
        IsShowing = true;
        activeTone = tone;
        fadeT = 1f;
        group.Alpha = 1f;
        card.Node.Active = true;
        (sortingCanvas.OwnSorting, sortingCanvas.SortingOrder) = (true, CanvasOrder.RaceBanner);
        (titleLabel.Value, detailLabel.Value, detailLabel.Node.Active) = (title, detail!, !string.IsNullOrEmpty(detail));
        // Calm borrows the colour of Info, and the glow keeps its own alpha.
        titleGlow.Color = FeedbackPalette.Of(tone == FeedbackTone.Calm ? FeedbackTone.Info : tone).WithAlpha(titleGlow.Color.A);
    }
}
