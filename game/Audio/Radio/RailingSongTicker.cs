/*
 * Scrolls the current song's name, or a message, through a viewport with two labels that hold the
 * same text, one cycle width apart. Each frame OnFrame has ShowText renew an outdated text, then
 * Measure the widths, then Scroll the offset. A null displayedMessage asks for new text and a
 * viewportWidth of -1 for a new measurement, so the steps depend on this order.
 */
namespace Vantor.Audio;

/// <summary>One running line with the radio's song, or a message: two copies of the text chase each other across a window.</summary>
public sealed class RailingSongTicker : Component
{
    const float TextMargin = 16f;

    [Authored] UiRect viewport;
    [Authored] Text firstLabel, secondLabel;
    [Authored] float scrollSpeed = 58f, repeatGap = 64f;
    [Authored] float arrivalPause = 1.5f, endPause = 1f;    // seconds; the second only for a text that overflows
    [Authored] string idleMessage = "RADIO STANDBY";
    [Authored] string messageOverride;

    RadioSongDefinition? displayedSong;
    string? displayedMessage;
    float viewportWidth = -1f, textWidth, cycleWidth, phaseTime;
    bool secondIsLeading;

    public static string FormatSong(RadioSongDefinition song)
    {
        string artist = song.Artist.Trim();
        if (artist.Equals(RadioSongDefinition.UnknownArtist, StringComparison.OrdinalIgnoreCase)) artist = "UNKNOWN";
        return $"{artist}-{song.Title.Trim()}";
    }

    /// <summary>
    /// Clearing displayedMessage makes the next frame rebuild the text though the song is the same.
    /// A blank message brings the song back.
    /// </summary>
    public void SetMessageOverride(string message) => (messageOverride, displayedMessage) = (message, null);

    protected override void OnEnable() => displayedMessage = null;

    protected override void OnFrame()
    {
        if (viewport == null || firstLabel == null || secondLabel == null) return;
        RadioSongDefinition? song = RadioController.Instance?.CurrentSong;
        if (displayedMessage == null || song != displayedSong) ShowText(song);
        float width = viewport.Width;
        if (width <= 0f) return;
        if (!Maths.Approximately(width, viewportWidth)) Measure(width);

        // A short text starts centred, a long one at the left edge: in a window of 300, a text of
        // 200 starts at 50.
        float x = Math.Max((width - textWidth) / 2f, 0f) - Scroll(Math.Max(textWidth - width, 0f));
        (secondIsLeading ? secondLabel : firstLabel).Rect.Position = new Vector2(x, 0f);
        (secondIsLeading ? firstLabel : secondLabel).Rect.Position = new Vector2(x + cycleWidth, 0f);
    }

    void ShowText(RadioSongDefinition? song)
    {
        string text = !string.IsNullOrWhiteSpace(messageOverride) ? messageOverride : song != null ? FormatSong(song) : idleMessage ?? "";
        (displayedSong, displayedMessage, viewportWidth) = (song, text.Replace('\n', ' ').Replace('\r', ' ').ToUpperInvariant(), -1f);
        firstLabel.Value = secondLabel.Value = displayedMessage;
    }

    void Measure(float width)
    {
        (viewportWidth, phaseTime, secondIsLeading) = (width, 0f, false);
        textWidth = MathF.Ceiling(firstLabel.PreferredWidth) + TextMargin;
        // Counting at least the whole window keeps the second copy of a short text out of sight
        // while the first rests.
        cycleWidth = repeatGap + Math.Max(width, textWidth);
        firstLabel.Rect.Width = secondLabel.Rect.Width = textWidth;
    }

    // It rests at the start, runs until its end is in view, rests again, and runs on until the other copy has taken its place.
    float Scroll(float overflow)
    {
        float speed = Math.Max(scrollSpeed, 1f), rest = overflow > 0f ? endPause : 0f;
        float cycleSeconds = arrivalPause + rest + cycleWidth / speed;
        // After a full cycle the trailing copy stands where the leading one began, so swapping
        // their roles shows no jump. Time left over carries into the next cycle.
        for (phaseTime += Time.UnscaledFrame; phaseTime >= cycleSeconds; phaseTime -= cycleSeconds) secondIsLeading = !secondIsLeading;
        float run = Math.Max(phaseTime - arrivalPause, 0f) * speed;
        // With an overflow of 100, a speed of 58 and a rest of 1 second, a run of 130 is held at
        // 100, and a run of 200 gives 142.
        return run <= overflow ? run : Math.Max(overflow, run - rest * speed);
    }
}
