/*
 * Runs the overlay from idle through an optional opening title and a fade to the lines, and back
 * out again. Play takes a conversation and shows its first line; Advance, from a click or a key,
 * reveals, steps on or calls Complete. OnFrame moves transition between 0 and 1, from which
 * ApplyTransition derives opacity and panel position. Once the completion is delivered the overlay
 * counts as free though it is still fading, so the next conversation can take over the same box.
 * Finish returns it to idle.
 */
using Vantor.Audio;
using Vantor.UI.Framework;
using Vantor.UI.Hud;

namespace Vantor.Story.Dialogue;

/// <summary>The overlay of a conversation: the speakers, and the box in which their lines type themselves out.</summary>
public sealed partial class DialogueUIController : Component
{
    const float FadeDuration = 0.22f, ExitSeconds = 0.3f, MinimumAdvanceDelay = 0.08f, ReturnSeconds = 0.4f;
    const float PanelTravel = 42f;
    const float ShakeSeconds = 0.36f, ShakeAmplitude = 14f;

    enum Phase { Idle, Opening, FadingIn, Playing, FadingOut }

    [Authored] Canvas canvas;
    [Authored] OpacityGroup canvasGroup;
    [Authored] Button advanceSurface;
    [Authored] UiRect panelRoot;

    DialogueDefinition dialogue;
    Action? onFinished;
    Phase phase;
    int lineIndex = -1;
    float transition, lineAge, shakeAge;
    bool shaking, completionDelivered;
    Vector2 panelShownPosition;

    /// <summary>The box has not been seen yet, and will be heard as it is.</summary>
    bool comesUnheard;

    public bool IsPlaying => phase != Phase.Idle && !completionDelivered;

    public float Opacity => canvasGroup.Alpha;

    public bool HidesScene => told.IsWhole && transition >= 1f;

    static bool ReducedMotion => CornerNoteSettings.ReducedMotion;

    /// <summary>Nobody begins to speak behind a wipe or in the dark.</summary>
    static bool IsSceneCovered => MenuNavigator.Instance is { Host.AnyCoverShown: true };

    DialogueLine? Line => dialogue != null && lineIndex >= 0 && lineIndex < dialogue.Lines.Count ? dialogue.Lines[lineIndex] : null;
    bool HasMoreLines => lineIndex + 1 < dialogue.Lines.Count;

    /// <summary>While the last conversation is still closing, the new one carries on in the same box.</summary>
    public bool Play(DialogueDefinition definition, Action finished, bool sceneLit)
    {
        if (!Enabled || definition is not { Lines.Count: > 0 } || IsPlaying) return false;
        ApplyDefaultDim(sceneLit);
        var first = definition.Lines[0];
        // Line still reads the old conversation here, so this comparison must come before dialogue
        // is replaced.
        bool continues = phase != Phase.Idle && Line is { } shown && shown.Speaker == first.Speaker && shown.HideName == first.HideName;
        KeepSpeakersOf(definition);
        if (!continues) activeSide = DialogueSide.Auto;

        (dialogue, onFinished, completionDelivered) = (definition, finished, false);
        canvas.Enabled = canvasGroup.Interactable = canvasGroup.BlocksRaycasts = true;
        // Taking over a closing box resumes from its present transition: at 0.4 the fade in needs
        // another 0.6 times 0.22 = 0.13 s.
        phase = transition >= 1f ? Phase.Playing : Phase.FadingIn;
        bool opens = transition <= 0f && definition.Opening.Length > 0;
        if (opens) BeginOpening();
        // Set before ShowLine, whose cues hold back the sting while it is true; OnFrame then plays
        // both sounds.
        comesUnheard = opens || IsSceneCovered;
        if (!comesUnheard) UIAudio.Play(continues ? UICue.DialogueAdvance : UICue.DialogueOpen);
        ApplyTransition();
        ShowLine(0);
        return true;
    }

    /// <summary>Reveals the line, goes to the next, or closes.</summary>
    public void Advance()
    {
        if (phase == Phase.Opening) opening.Skip();
        // A skipped opening stops here too, as its phase has not changed yet. lineAge must reach
        // 0.08 s, so after time was held, when it starts at -0.4, taps are ignored for 0.48 s.
        if (phase is not (Phase.FadingIn or Phase.Playing) || lineAge < MinimumAdvanceDelay) return;
        if (!IsTyping && !HasMoreLines)
        {
            Complete();
            return;
        }
        UIAudio.Play(UICue.DialogueAdvance);
        if (IsTyping) RevealWholeLine();
        else ShowLine(lineIndex + 1);
    }

    public void Abort()
    {
        if (!IsPlaying) return;
        BeginClosing();
        LetGo();
    }

    protected override void OnCreate()
    {
        panelShownPosition = panelRoot.Position;
        continueArrowHome = continueArrow.Rect.Position;
        nameCardHome = nameCardRoot.Position;
        defaultDim = dimmer.Color;
        var left = new BodySlot(leftBodyRoot, leftBodyGroup, leftBodyImage, edge: -1f);
        var right = new BodySlot(rightBodyRoot, rightBodyGroup, rightBodyImage, edge: 1f);
        slots = [left, right, left.Copy(), right.Copy()];
        (told, place) = (new PictureLayer(pictureGroup, picture), new PictureLayer(backdropGroup, backdrop));
        advanceSurface.Clicked += Advance;
        // Puts everything in the idle state, so the slots and picture layers must exist by now.
        Finish();
    }

    protected override void OnDestroy() => advanceSurface.Clicked -= Advance;

    protected override void OnFrame()
    {
        float dt = Time.UnscaledFrame;
        // Comes before the returns below because a scene's veil also fades while idle or held.
        TickDim(dt);
        if (Time.Held)
        {
            // The click that brings the player back to his window is none on the line.
            lineAge = -ReturnSeconds;
            return;
        }
        // An opening or fade in waits behind a cover, but a box that is already up goes on.
        if (phase == Phase.Idle || (phase is Phase.Opening or Phase.FadingIn && IsSceneCovered)) return;
        if (AwaitsPicture(dt)) return;
        TickOpening(dt);
        if (Input.WasTapKeyPressed) Advance();
        if (phase == Phase.Opening) return;

        if (comesUnheard)
        {
            UIAudio.Play(UICue.DialogueOpen);
            PlaySting();
        }
        comesUnheard = false;
        lineAge += dt;
        transition = Maths.Clamp01(transition + (phase == Phase.FadingOut ? -dt / ExitSeconds : dt / FadeDuration));
        if (phase == Phase.FadingIn && transition >= 1f) phase = Phase.Playing;
        if (phase != Phase.FadingOut) TickTyping(dt);
        shakeAge += dt;
        shaking &= shakeAge < ShakeSeconds;
        ApplyTransition();
        foreach (BodySlot slot in slots) slot.Tick(dt, speaks: activeSide != DialogueSide.Auto && slot == SlotOn(activeSide));
        TickNameCard(dt);
        told.Tick(dt, ReducedMotion);
        place.Tick(dt, ReducedMotion);
        if (phase == Phase.FadingOut && transition <= 0f) Finish();
    }

    void Complete()
    {
        // Kept aside because BeginClosing clears onFinished. Closing comes first so that the
        // callback finds IsPlaying false and may call Play.
        Action? finished = onFinished;
        BeginClosing();
        try
        {
            finished?.Invoke();
        }
        finally
        {
            // False when the callback began another conversation, since Play resets it; the box
            // then stays up and keeps its speakers. The finally block lets the overlay go even if
            // the callback throws.
            if (completionDelivered)
            {
                LetGo();
                UIAudio.Play(UICue.DialogueClose);
            }
        }
    }

    /// <summary>
    /// Leaves raycasts blocked and the bodies in place until LetGo, as a following conversation may
    /// keep both.
    /// </summary>
    void BeginClosing()
    {
        (onFinished, completionDelivered, comesUnheard, phase) = (null, true, false, Phase.FadingOut);
        canvasGroup.Interactable = false;
        told.Leave();
    }

    void LetGo()
    {
        canvasGroup.BlocksRaycasts = false;
        foreach (BodySlot slot in slots) slot.Leaving = true;
    }

    void Finish()
    {
        // ShowDim switches the canvas only in this phase, so it is set before ApplyTransition,
        // which may turn the canvas on again for a scene's own veil.
        phase = Phase.Idle;
        transition = 0f;
        dialogue = null!;
        lineIndex = -1;
        shaking = completionDelivered = false;
        canvas.Enabled = canvasGroup.Interactable = canvasGroup.BlocksRaycasts = false;
        ApplyTransition();
        foreach (BodySlot slot in slots) slot.Reset();
        assignedSides.Clear();
        HideNameCard();
        opening.Hide();
        told.Hide();
        place.Hide();
        ShowLogo(null);
        bodyLabel.Value = "";
    }

    void ApplyTransition()
    {
        canvasGroup.Alpha = Easing.OutCubic(transition);
        ShowDim();
        // The shake dies away by squares: 14 at the start, 14 times 0.25 = 3.5 after 0.18 s,
        // nothing from 0.36 s.
        float shake = shaking ? ShakeAmplitude * Maths.Square(1f - shakeAge / ShakeSeconds) : 0f;
        var jitter = new Vector2(MathF.Sin(95f * shakeAge), 0.5f * MathF.Sin(71f * shakeAge + 1.3f)) * shake;
        // The panel starts 42 units off its place and has 42 times 0.125 = 5.25 left when
        // transition is 0.5.
        panelRoot.Position = panelShownPosition + jitter - Vector2.UnitY * (PanelTravel * Easing.InCubic(1f - transition));
    }
}
