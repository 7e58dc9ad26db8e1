using Vantor.Audio;
using Vantor.Race;
using Vantor.UI.Framework;
using Vantor.UI.Hud;
using Vantor.UI.Tutorial;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>How a lesson stops the race to teach, and starts it again. Its seconds are real ones.</summary>
public sealed class TutorialPacing
{
    public const float EaseToStopSeconds = 0.35f, CardArmDelay = 0.6f, ResumeEaseSeconds = 0.3f;
    public const float SpotPadding = 16f;

    const float StumbleScale = 0.3f, StumbleSeconds = 0.18f;
    /// <summary>A key that was down before the card came answers it once the longest could be read, slowly.</summary>
    const float ReadingSeconds = 9f;

    const float PushedStick = 0.6f, LooseStick = 0.2f;
    const float IdleSpeed = 3f, IdleSeconds = 0.8f, CoastingSeconds = 4f;

    bool tapped;
    float idleSeconds;

    public bool OwnsTime { get; private set; }

    /// <summary>The race stands until the player takes the controls.</summary>
    public static bool AwaitsThumb { get; private set; }

    public static UISteeringJoystick? Stick => RacingHudScreenView.Current?.SteeringJoystick;

    public static void ClearOverlay()
    {
        HideCard();
        TutorialHighlighter.HideAll();
    }

    public static void Callout(string title, string? detail, FeedbackTone tone, float seconds) =>
        RacingHudScreenView.Current?.AnnounceTutorial(title, detail, tone, seconds);

    public static ChaseCameraController? ResolveCamera() => GameManager.GameplayCamera;

    public static Rect JoystickRect(UISteeringJoystick stick) => stick.IsAlive() && stick.TryGetScreenRect(out Rect rect) ? rect : default;

    public static Rect JoystickReachRect(UISteeringJoystick stick) =>
        stick.IsAlive() && stick.TryGetReachScreenRect(out Rect rect) ? rect : default;

    /// <summary>Until the player holds the steering bar, a key or the stick, asks for the pause, or has left the lesson.</summary>
    public static IEnumerator WaitForThumb(Func<bool> live, TutorialGestureKind demo)
    {
        if (UISteeringJoystick.IsPressed) yield break;
        TutorialHighlight? spot = null;
        if (Stick is { } stick)
        {
            spot = TutorialHighlighter.Show(() => JoystickReachRect(stick), TutorialWords.HoldToGo, SpotPadding);
            if (demo != TutorialGestureKind.None) TutorialHighlighter.ShowGesture(demo, stick);
        }
        try
        {
            AwaitsThumb = true;
            while (!UISteeringJoystick.IsPressed && RacingHudScreenView.Current is not { PauseAwaited: true } && live())
            {
                spot?.SetCaption(TutorialWords.HoldToGo);
                yield return null;
            }
        }
        finally
        {
            AwaitsThumb = false;
        }
        TutorialHighlighter.HideGesture();
        spot?.Dismiss();
    }

    public static IEnumerator Wipe(Action underCover)
    {
        if (MenuNavigator.Instance?.Host is not { } host) underCover();
        else yield return host.RunDitheredTransition(underCover, durationScale: 0.8f, minimumHoldSeconds: 0.1f, blockInput: false);
    }

    public void SetTimeScale(float value) => (Time.Scale, OwnsTime) = (value, value < 1f);

    public void Freeze() => (Time.Scale, OwnsTime, CarAudioDuck.Target) = (0f, true, 0f);

    public void Unfreeze() => (Time.Scale, OwnsTime, CarAudioDuck.Target) = (1f, false, 1f);

    /// <summary>Gives back whatever it holds, and leaves another's slow motion alone.</summary>
    public void Release()
    {
        if (OwnsTime) SetTimeScale(1f);
        CarAudioDuck.Target = 1f;
    }

    /// <summary>Asked once a frame: true when nobody has held the controls for a while, or for a moment in a car that stands.</summary>
    public bool NoticesIdling(CarController_V2 car)
    {
        idleSeconds = UISteeringJoystick.IsPressed ? 0f : idleSeconds + Time.Frame;
        return idleSeconds >= (car.ActualSpeed < IdleSpeed ? IdleSeconds : CoastingSeconds);
    }

    /// <summary>Holds the race until the player takes the controls.</summary>
    public IEnumerator Nudge(TutorialGestureKind demo)
    {
        yield return EaseToStop();
        yield return WaitForThumb(static () => true, demo);
        yield return EaseTimeIn();
        idleSeconds = 0f;
    }

    public IEnumerator EaseToStop()
    {
        RacingHudScreenView.Current?.Feedback.FadeBanner();    // whatever stops the race has words of its own, in the same place
        for (float t = 0f; t < EaseToStopSeconds; t += Time.UnscaledFrame)
        {
            SetTimeScale(1f - t / EaseToStopSeconds);
            yield return null;
        }
        Freeze();
    }

    public IEnumerator EaseTimeIn()
    {
        CarAudioDuck.Target = 1f;
        for (float t = 0f; t < ResumeEaseSeconds; t += Time.UnscaledFrame)
        {
            SetTimeScale(t / ResumeEaseSeconds);
            yield return null;
        }
        Unfreeze();
    }

    /// <summary>A moment of slow motion, then the car is put back under a wipe. Time stays frozen.</summary>
    public IEnumerator StopAndWipe(Action underCover)
    {
        SetTimeScale(StumbleScale);
        yield return Wait.RealSeconds(StumbleSeconds);
        Freeze();
        yield return Wipe(underCover);
    }

    public IEnumerator Card(string title, string body, string prompt, float armDelay = CardArmDelay) =>
        Card(title, () => body, prompt, armDelay);

    /// <summary>Its words follow the player from one device to another.</summary>
    public IEnumerator Card(string title, Func<string> body, string prompt, float armDelay = CardArmDelay)
    {
        tapped = false;
        RacingHudScreenView.Current?.Feedback.FadeBanner();
        TutorialHighlighter.SetTapAnywhere(() => tapped = true, armDelay);
        float armedAt = Time.UnscaledNow + armDelay;
        bool wasLoose = false;

        // Without an overlay there is no card to answer.
        for (InputDevice? worded = null; !tapped && TutorialHighlighter.WaitsForTap;)
        {
            if (worded != Input.LastDevice) TutorialHighlighter.ShowMessage(title, body(), TutorialWords.Prompt(prompt), dim: true);
            worded = Input.LastDevice;
            yield return null;
            tapped |= Time.UnscaledNow >= armedAt && (Input.WasPressed(Key.W) || Input.WasPressed(Key.Up));
            tapped |= Time.UnscaledNow >= armedAt + ReadingSeconds && (Input.IsDown(Key.W) || Input.IsDown(Key.Up));

            // The stick that drives does too, once it has been let go.
            float push = Input.Axis(PadAxis.LeftY);
            wasLoose |= Time.UnscaledNow >= armedAt + (push < LooseStick ? 0f : ReadingSeconds);
            tapped |= wasLoose && push > PushedStick;
        }
        HideCard();
    }

    static void HideCard()
    {
        TutorialHighlighter.SetTapAnywhere(null);
        TutorialHighlighter.HideMessage();
        TutorialHighlighter.HideGesture();
    }
}
