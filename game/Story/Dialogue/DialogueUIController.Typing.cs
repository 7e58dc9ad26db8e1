/*
 * Prepares a line and types it out. ShowLine formats the text, resets the counters and updates
 * speakers, picture, name plate and cues, then reports the line. TickTyping, called from the frame
 * loop, waits out the hold and the pause, then lets TypeOn spend a budget of characters; once the
 * line is whole it moves the arrow instead. RevealWholeLine ends the typing, early or at the last
 * character.
 */
using System.Text.RegularExpressions;
using Vantor.Audio;

namespace Vantor.Story.Dialogue;

// One line: its text, its cues and its typing.
public sealed partial class DialogueUIController
{
    const float CharsPerSecond = 44f, ShoutRevealScale = 2.4f;
    const string UnnamedPlayer = "Rookie";

    [Authored] Text bodyLabel, tapHintLabel;
    [Authored] Graphic continueArrow;

    float lineCharsPerSecond = CharsPerSecond, charBudget, nextCharCost = 1f;
    float holdRemaining, pauseSeconds, pauseRemaining, arrowTime;
    int visibleCharacters, totalVisibleCharacters, pauseAtChar = -1;
    Vector2 continueArrowHome;

    internal Text BodyLabel => bodyLabel;

    bool IsTyping => visibleCharacters < totalVisibleCharacters;

    void ShowLine(int index)
    {
        lineIndex = index;
        var line = Line;
        arrowTime = 0f;
        lineAge = 0f;
        charBudget = 0f;
        nextCharCost = 1f;
        string player = LocalPlayerProfile.HasDisplayName ? LocalPlayerProfile.DisplayName : UnnamedPlayer;
        string text = TutorialWords.NameKeys(ContentLocalization.DialogueLineRich(dialogue, line!, bodyLabel.Sprites!)).Replace("{PLAYER}", player);
        bodyLabel.Italic = line!.Speaker == null;
        // KeepTogether goes first because its patterns look for asterisks, which Style replaces
        // with tags.
        bodyLabel.Value = DialogueActionTags.Style(KeepTogether(text));
        bodyLabel.VisibleCharacters = visibleCharacters = 0;
        totalVisibleCharacters = bodyLabel.CharacterCount;
        Hint("ui.dialogue.tap_to_reveal", "TAP TO REVEAL");
        continueArrow.Alpha = 0f;
        if (!IsTyping) RevealWholeLine();

        // The order matters: the cues bump the body on activeSide, which this call sets.
        UpdateSpeakerArt(line);
        UpdatePicture(line);
        UpdateNamePlate(line);
        ApplyLineCues(line);
        ReadOn();
        DialoguePlayer.ReportLineShown(dialogue, index);
    }

    /// <summary>No line of the box ends with "I", "The" or "Stage", and a few last words like "It is a hubcap." stay together.</summary>
    internal static string KeepTogether(string text) => ShortLastSentence().Replace(
        SpaceToKeep().Replace(text, "\u00A0"), sentence => sentence.Value.Replace(' ', '\u00A0'));

    /// <summary>
    /// Matches the space after a word of up to three letters that opens a later sentence, after a
    /// lone I, and between Stage and its numeral: "Stage II" stays whole, and in "Go. The car" the
    /// last two words stay together.
    /// </summary>
    [GeneratedRegex(@"(?<=[.!?*] \w{1,3}|(?<!Stage) I) |(?<=Stage) (?=I)")]
    private static partial Regex SpaceToKeep();

    /// <summary>
    /// The last sentence qualifies with up to 22 characters before its closing marks; "It is a
    /// hubcap" has 14.
    /// </summary>
    [GeneratedRegex(@"(?<=[.!?] )[^.!?<*]{1,22}[.!?]+$")]
    private static partial Regex ShortLastSentence();

    void ApplyLineCues(DialogueLine line)
    {
        bool shakes = line.BoxFx == DialogueBoxFx.Shake, bumps = line.PortraitFx == DialoguePortraitFx.Bump;
        (holdRemaining, pauseSeconds, pauseRemaining) = (line.HoldBefore, line.PauseSeconds, 0f);
        // A pause at or past the end is dropped, as no character is left to wait for.
        pauseAtChar = line.HasPause && line.PauseAfterChar < totalVisibleCharacters ? line.PauseAfterChar : -1;
        // A negative speed means the default, 44 a second, or 44 times 2.4 = 105.6 when box and
        // portrait both jolt; zero shows the whole line once the hold is over.
        lineCharsPerSecond = line.RevealSpeed >= 0f ? line.RevealSpeed : CharsPerSecond * (shakes && bumps ? ShoutRevealScale : 1f);
        if (shakes && !ReducedMotion) (shaking, shakeAge) = (true, 0f);
        if (bumps && !ReducedMotion && line.Speaker != null) SlotOn(activeSide).Bump();
        if (line.NameCard != null) ShowNameCard(line.NameCard, ReducedMotion);
        else LeaveNameCard();
        ShowNamePlate();
        if (!comesUnheard) PlaySting();
    }

    void PlaySting() => UIAudio.PlaySfxClip(Line?.Sting, pitch: UIAudio.InTune);

    void TickTyping(float dt)
    {
        if (!IsTyping) BobArrow(dt);
        else if (holdRemaining > 0f) holdRemaining -= dt;
        else if (pauseRemaining > 0f) pauseRemaining -= dt;
        else if (lineCharsPerSecond <= 0f) RevealWholeLine();
        else TypeOn(dt);
    }

    void TypeOn(float dt)
    {
        charBudget += lineCharsPerSecond * dt;
        while (charBudget >= nextCharCost && IsTyping)
        {
            charBudget -= nextCharCost;
            var character = bodyLabel.Layout.Characters[visibleCharacters++];
            if (!character.IsBlank) UIAudio.PlayDetail(UICue.DialogueType);
            // The mark just typed makes the next character dearer: after a full stop it costs 8,
            // about 0.18 s at 44 a second.
            nextCharCost = CostAfter(character.Code);
            if (visibleCharacters == pauseAtChar)
            {
                pauseRemaining = pauseSeconds;
                pauseAtChar = -1;
                // The leftover budget is dropped so that nothing more is typed in this frame.
                charBudget = 0f;
                nextCharCost = 1f;
            }
        }
        if (IsTyping) bodyLabel.VisibleCharacters = visibleCharacters;
        else RevealWholeLine();
    }

    static float CostAfter(int character) => character switch
    {
        '!' or '.' or '?' or '…' => 8f,
        ',' or ':' or ';' or '-' => 3.5f,
        _ => 1f,
    };

    void RevealWholeLine()
    {
        // Ends IsTyping, so a hold or pause still running no longer counts.
        visibleCharacters = totalVisibleCharacters;
        bodyLabel.VisibleCharacters = int.MaxValue;
        if (HasMoreLines) Hint("ui.dialogue.tap_to_continue", "TAP TO CONTINUE");
        else Hint("ui.dialogue.tap_to_finish", "TAP TO FINISH");
    }

    void Hint(string key, string words) => tapHintLabel.Value = TutorialWords.Prompt(LocalizationService.Get(key, words));

    void BobArrow(float dt)
    {
        arrowTime += dt;
        continueArrow.Alpha = 0.45f + 0.55f * Maths.PingPong(1.7f * arrowTime, 1f);
        continueArrow.Rect.Position = continueArrowHome + Vector2.UnitY * (4f * MathF.Sin(5f * arrowTime));
    }
}
