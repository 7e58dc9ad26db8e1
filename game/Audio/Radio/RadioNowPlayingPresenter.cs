/*
 * Fades in a card with a song's title and artist, holds it and fades it out, on unscaled time. The
 * radio's NowPlayingAnnounced leads through OnAnnounced to Show; after that OnFrame derives the
 * alpha from elapsed, or from dismissElapsed once BeginDismiss has been called, and finishes with
 * HideImmediately. The one card, Current, is kept across scenes, while Suppressed is static and so
 * can be set before there is a card.
 */
using Vantor.App;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.Audio;

/// <summary>The small card that names a song as it begins, over whatever is on the screen. A tap sends it away.</summary>
public sealed partial class RadioNowPlayingPresenter : Component
{
    public const string CardPrefabPath = "UI/Menu/Screens/RadioNowPlaying";
    public const float TapDismissFadeSeconds = 0.22f;

    [Authored] Canvas canvas;
    [Authored] Node card;
    [Authored] OpacityGroup cardGroup;
    [Authored] PointerTapRelay cardTap;
    [Authored] Text titleLabel, artistLabel, contextLabel;
    [Authored] MarqueeLabel titleMarquee, artistMarquee;
    [Authored] float maxExtraHoldSeconds = 3.5f;

    RadioSettings settings;
    float elapsed, dismissElapsed, dismissStartAlpha;
    bool dismissing;

    static RadioNowPlayingPresenter() => GameLoop.Resetting += () => Suppressed = false;

    public static RadioNowPlayingPresenter? Current { get; private set; }
    public static bool Suppressed { get; private set; }

    public bool Attached => card.IsAlive() && canvas.IsAlive();
    public bool Showing { get; private set; }

    public float Alpha
    {
        get;
        private set
        {
            field = value;
            cardGroup.Alpha = value;
        }
    }

    /// <summary>Long enough for a title that has to scroll to be read, within reason.</summary>
    float HoldSeconds
    {
        get
        {
            float hold = settings.nowPlayingHoldSeconds;
            float pass = Math.Max(titleMarquee.ForwardPassSeconds, artistMarquee.ForwardPassSeconds);
            // A scrolling title gets its pass and 0.4 s more, within limits. With a hold of 4 s
            // and 3.5 s extra, a pass of 5 s gives 5.4 s, one of 10 s gives 7.5 s, and one of 2 s
            // stays at 4 s.
            return pass <= 0f ? hold : Maths.Clamp(pass + 0.4f, hold, hold + maxExtraHoldSeconds);
        }
    }

    public static void Install() => StartupSceneGate.RunAfterBoot(InstallNow);

    public static void InstallNow()
    {
        if (Current != null) return;
        if (Assets.Load<Template>(CardPrefabPath) is not { } template)
        {
            Log.Warning($"[Radio] Missing card prefab at {CardPrefabPath}.");
            return;
        }
        Node root = template.Instantiate();
        root.Name = "[Radio Card]";
        root.KeepAcrossScenes();
    }

    public static void SetSuppressed(bool suppressed)
    {
        // Without a card only the flag is kept, and OnCreate applies it later.
        Suppressed = suppressed;
        if (suppressed) Current?.HideImmediately();
        Current?.canvas?.Enabled = !suppressed;
    }

    public void Show(RadioSongDefinition song, string context)
    {
        if (song == null || Suppressed || card == null || StoryRaceContext.Active is { IsDrivingTutorial: true }) return;
        // A song announced while the card is up starts it afresh from transparent, and a dismissal
        // under way is dropped.
        Showing = true;
        dismissing = false;
        elapsed = 0f;
        Alpha = 0f;
        (equalizerTime, nextEqualizerStep) = (0f, 0f);
        titleLabel.Value = song.Title.ToUpperInvariant();
        artistLabel.Value = song.Artist.ToUpperInvariant();
        contextLabel.Value = context;
        titleMarquee.Restart();
        artistMarquee.Restart();
        card.Active = true;
    }

    public void BeginDismiss()
    {
        // Repeated calls are ignored, or each would start the fade again. The alpha is kept so
        // that a card still fading in leaves from where it is, without a jump.
        if (Showing && !dismissing) (dismissing, dismissElapsed, dismissStartAlpha) = (true, 0f, Alpha);
    }

    public void HideImmediately()
    {
        Showing = false;
        dismissing = false;
        elapsed = 0f;
        Alpha = 0f;
        diagnosticsAt = null;
        card.OrNull()?.Active = false;
    }

    protected override void OnCreate()
    {
        if (Current != null)
        {
            Node.Destroy();
            return;
        }
        Current = this;
        // Without a settings asset the card works with the defaults of the class.
        settings = RadioSettings.LoadDefault() ?? new RadioSettings();
        barTargets = new float[equalizerBars.Length];
        SetSuppressed(Suppressed);
        HideImmediately();
    }

    protected override void OnEnable()
    {
        DialoguePlayer.DialogueStarted += OnDialogueStarted;
        RadioController.NowPlayingAnnounced += OnAnnounced;
        Scenes.Loaded += OnSceneLoaded;
        cardTap.Tapped += BeginDismiss;
    }

    protected override void OnDisable()
    {
        DialoguePlayer.DialogueStarted -= OnDialogueStarted;
        RadioController.NowPlayingAnnounced -= OnAnnounced;
        Scenes.Loaded -= OnSceneLoaded;
        cardTap.Tapped -= BeginDismiss;
        // OnFrame no longer runs when disabled, so a card left showing would never fade.
        HideImmediately();
    }

    protected override void OnDestroy()
    {
        if (Current == this) Current = null;
    }

    protected override void OnFrame()
    {
        if (Time.UnscaledNow >= diagnosticsAt) WriteDiagnostics();
        if (!Showing) return;
        // This is reached on each paused frame; BeginDismiss acts on the first only, and unscaled
        // time lets the fade go on.
        if (AudioListener.Paused) BeginDismiss();    // a pause has its buttons there
        // What a page has along its upper edge slides in through the card's place.
        if (elapsed == 0f && MenuNavigator.Instance is { IsBusy: true }) return;
        float dt = Time.UnscaledFrame;
        elapsed += dt;
        if (dismissing) dismissElapsed += dt;
        TurnDisc(dt);
        AnimateEqualizer(dt);

        float fadeIn = settings.nowPlayingFadeInSeconds, fadeOut = settings.nowPlayingFadeOutSeconds;
        // Negative while the card fades in or holds. With 0.4 s in, 4 s hold and 0.6 s out, an
        // elapsed time of 4.7 s gives 0.3 s, half of the fade-out and an alpha of 0.5.
        float afterHold = elapsed - fadeIn - HoldSeconds;
        // The end is tested first, so the fade-out fractions below stay under 1, and a fade-out of
        // zero length hides the card without being divided by.
        if (dismissing ? dismissElapsed >= TapDismissFadeSeconds : afterHold >= fadeOut) HideImmediately();
        else if (dismissing) Alpha = dismissStartAlpha * (1f - Maths.SmoothStep(dismissElapsed / TapDismissFadeSeconds));
        else if (elapsed < fadeIn) Alpha = Maths.SmoothStep(elapsed / fadeIn);
        else Alpha = afterHold <= 0f ? 1f : 1f - Maths.SmoothStep(afterHold / fadeOut);
    }

    // In tests and pictures nothing is heard, and the card would only lie over what they are about.
    void OnAnnounced(RadioSongDefinition song, string context)
    {
        if (AudioSystem.IsHeard && !DialoguePlayer.IsPlaying) Show(song, context);
    }

    void OnDialogueStarted(DialogueDefinition dialogue) => BeginDismiss();

    /// <summary>
    /// The card outlives the change of scene and would otherwise go on showing over the new one.
    /// </summary>
    void OnSceneLoaded(string name) => HideImmediately();
}
