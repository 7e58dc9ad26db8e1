/*
 * Plays the music on two voices that take turns, so that one song can fade in while the other
 * fades out. StartSong makes the other voice primary; FadeOutAll leaves no primary, and the voices
 * are cleared as they fall silent. OnFrame first binds the current game manager, then updates the
 * shared volume factors, applies them to the voices, and lastly checks whether the song needs a
 * follower. EnsureInitialized loads settings, preferences, picker and voices on first need, and a
 * non-null settings is the sign that all of them exist.
 */
using Vantor.App;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story.Dialogue;

namespace Vantor.Audio;

/// <summary>
/// PreparingRace is the gap in which the menu's song fades out and nothing follows it. Menu is the
/// zero value and so the mode the controller begins in.
/// </summary>
public enum RadioMode { Menu, PreparingRace, Race }

/// <summary>The game's music: it plays the songs of menus and races, steps back for what matters more, and runs on unscaled time.</summary>
public sealed partial class RadioController : Component
{
    public const string VolumePreference = "Vantor.Radio.Volume", MutedPreference = "Vantor.Radio.Muted";

    const float ReplayDuckSeconds = 0.6f, VolumeSeconds = 0.15f;

    [AllowNull] RadioSettings settings;
    RadioSongPicker picker;
    RadioVoice[] voices = [];
    /// <summary>
    /// Null after FadeOutAll, although a voice may still be heard fading. CurrentSong is then null
    /// too, and no song is followed automatically.
    /// </summary>
    [AllowNull] RadioVoice primary;
    /// <summary>
    /// The first three multiply the volume, and 1 leaves it unchanged. The last runs from 0 and
    /// sets how far the voices are muffled.
    /// </summary>
    float smoothedSpeedMultiplier = 1f, garageDuck = 1f, replayDuck = 1f, nitroFocus01;
    bool missingSettingsWarned, preferencesDirty;

    /// <summary>
    /// A static event keeps its subscribers when the game loop resets, so they are dropped here.
    /// </summary>
    static RadioController() => GameLoop.Resetting += () => NowPlayingAnnounced = null;

    /// <summary>A song has begun that deserves a card, with the card's heading.</summary>
    public static event Action<RadioSongDefinition, string>? NowPlayingAnnounced;

    public event Action<RadioSongDefinition> SongStarted;

    public static RadioController? Instance { get; private set; }

    public RadioSongDefinition? CurrentSong => primary?.Song;
    public float MasterVolume { get; private set; } = 1f;
    public bool Muted { get; private set; }
    public bool Paused { get; private set; }

    float PlayerVolume => Muted ? 0f : MasterVolume;

    /// <summary>The current song and how far it has come.</summary>
    Bookmark Now => new(CurrentSong, primary?.Source.TimeSamples ?? 0);

    public static void Install() => StartupSceneGate.RunAfterBoot(InstallNow);

    public static void InstallNow()
    {
        if (Instance == null) SoundHost.Create("[Radio]").Add<RadioController>();
    }

    /// <summary>The song follows the player's hand, however slowly it was fading in.</summary>
    public void SetMasterVolume(float value)
    {
        (MasterVolume, preferencesDirty) = (Maths.Clamp01(value), true);
        // Only a primary that is rising or holding gets the short fade; a voice on its way out
        // keeps its own pace.
        if (primary is { EnvelopeTarget: > 0f }) primary.FadeSeconds = VolumeSeconds;
    }

    /// <summary>
    /// MasterVolume is left alone while PlayerVolume becomes 0, so unmuting returns to the old
    /// level. The song runs on meanwhile.
    /// </summary>
    public void SetMuted(bool value) => (Muted, preferencesDirty) = (value, true);

    public void ToggleMuted() => SetMuted(!Muted);

    public void TogglePause()
    {
        Paused = !Paused;
        foreach (RadioVoice voice in voices)
        {
            if (Paused) voice.Source.Pause();
            else voice.Source.Resume();
        }
    }

    public void SavePreferences()
    {
        // The history is written first and whether or not a preference changed, so that the one
        // Save below covers both.
        bool wroteHistory = picker?.SaveHistory() == true;
        if (preferencesDirty)
        {
            Preferences.SetFloat(VolumePreference, MasterVolume);
            Preferences.SetInt(MutedPreference, Muted ? 1 : 0);
        }
        if (wroteHistory || preferencesDirty) Preferences.Save();
        preferencesDirty = false;
    }

    /// <summary>The one way that a song begins: on the other voice, while what played fades out.</summary>
    public void StartSong(RadioSongDefinition? song, float fadeIn, float fadeOut, int startTimeSamples = 0, bool showCard = false)
    {
        // An unplayable song ends the call before anything is touched, and what was playing goes
        // on.
        if (song is not { IsPlayable: true } || !EnsureInitialized()) return;
        primary?.FadeOut(primary.Song?.FadeOutOr(fadeOut) ?? fadeOut);
        // The old primary must still be in the field here, since ChooseNextVoice returns the other
        // one. A third song begun during a crossfade therefore takes over the voice that was still
        // fading out.
        primary = ChooseNextVoice();
        primary.Start(song, fadeIn, startTimeSamples);
        // A song begun during a pause is halted at once and waits for TogglePause like the rest.
        if (Paused) primary.Source.Pause();
        picker.RecordPlayed(song);
        // No card is announced when the player hears nothing or a replay is being watched.
        // SongStarted is raised in either case.
        if (showCard && PlayerVolume > 0f && LastRaceReplayManager.Watched == null) NowPlayingAnnounced.Raise(song, CardContext);
        SongStarted.Raise(song);
    }

    public void FadeOutAll(float seconds)
    {
        foreach (RadioVoice voice in voices) voice.FadeOut(seconds);
        primary = null;
    }

    protected override void OnCreate()
    {
        if (Instance != null) Node.Destroy();
        else Instance = this;
    }

    protected override void OnEnable()
    {
        DialoguePlayer.DialogueStarted += HandleDialogueStarted;
        DialoguePlayer.DialogueProgressed += HandleDialogueProgressed;
        DialoguePlayer.DialogueFinished += HandleDialogueFinished;
        EnsureInitialized();
    }

    protected override void OnDisable()
    {
        DialoguePlayer.DialogueStarted -= HandleDialogueStarted;
        DialoguePlayer.DialogueProgressed -= HandleDialogueProgressed;
        DialoguePlayer.DialogueFinished -= HandleDialogueFinished;
    }

    // The game may have been started straight into a race.
    protected override void OnFirstFrame()
    {
        // The manager's events are bound before this, so a race may already have begun or be in
        // preparation; its mode must not be overwritten by the menu's.
        if (Mode != RadioMode.Menu) return;
        if (boundGameManager?.CurrentState == GameState.Racing) StartRaceMusic();
        else if (boundGameManager is { SpawnInProgress: true } or { IntroCinematicActive: true } or { CountdownActive: true })
            PrepareForRace();
        else EnterMenuMode(firstBoot: true);
    }

    protected override void OnFrame()
    {
        if (!EnsureInitialized()) return;
        BindGameManager(GameManager.Instance);
        FollowGame(Time.UnscaledFrame);
        foreach (RadioVoice voice in voices) UpdateVoice(voice);
        HandleAutomaticAdvance();
    }

    protected override void OnPause(bool paused)
    {
        if (paused) SavePreferences();
    }

    protected override void OnQuit() => SavePreferences();

    protected override void OnDestroy()
    {
        BindGameManager(null);
        SavePreferences();
        // A surplus controller destroys itself in OnCreate, and this test keeps it from clearing
        // the one that stays.
        if (Instance == this) Instance = null;
    }

    bool EnsureInitialized()
    {
        // When the settings are missing, each call tries to load them again, but the warning is
        // given once.
        if (settings != null) return true;
        settings = RadioSettings.LoadDefault();
        if (settings == null)
        {
            if (!missingSettingsWarned) Log.Warning("[Radio] Radio/RadioSettings is missing.");
            missingSettingsWarned = true;
            return false;
        }
        // A stored preference wins over the settings' default. The properties are set directly, so
        // that loading does not mark the preferences as changed.
        MasterVolume = Maths.Clamp01(Preferences.GetFloat(VolumePreference, settings.masterVolume));
        Muted = Preferences.GetInt(MutedPreference, settings.muted ? 1 : 0) != 0;
        picker = new RadioSongPicker(settings);
        voices = [new RadioVoice(Node, "Radio Voice A"), new RadioVoice(Node, "Radio Voice B")];
        BindGameManager(GameManager.Instance);
        return true;
    }

    RadioVoice ChooseNextVoice()
    {
        // With a primary, the other voice is next. Without one, the less audible voice is cut: at
        // gains of 0.5 and 0.2, voice 0 is neither silent nor the quieter, so voice 1 is taken.
        bool first = primary != null ? primary == voices[1] : voices[0].IsSilent || voices[0].Gain.Current < voices[1].Gain.Current;
        return voices[first ? 0 : 1];
    }

    void FollowGame(float dt)
    {
        var car = GameManager.Instance?.PlayerCar;
        // A speed that is not finite counts as 0. Let through, it would stay in
        // smoothedSpeedMultiplier, since each step builds on the last.
        float kmh = Mode == RadioMode.Race && car != null && float.IsFinite(car.SpeedKmh) ? car.SpeedKmh : 0f;
        float bySpeed = Maths.Remap(kmh, settings.speedBoostStartsKmh, settings.speedBoostFullKmh, 1f, settings.fullSpeedMusicMultiplier);
        smoothedSpeedMultiplier = Smooth.Towards(smoothedSpeedMultiplier, bySpeed, settings.speedVolumeResponse, dt);

        float inGarage = AmbienceController.GarageActive ? settings.garageMusicMultiplier : 1f;
        garageDuck = Maths.MoveTowards(garageDuck, inGarage, dt / settings.garageDuckSeconds);
        // The step is linear: a frame of 0.03 s moves the factor by 0.05, so a watched replay
        // silences the music in 0.6 s.
        replayDuck = Maths.MoveTowards(replayDuck, LastRaceReplayManager.Watched == null ? 1f : 0f, dt / ReplayDuckSeconds);

        float pressure = car?.Nitro.Pressure01 ?? 0f;
        // The muffling comes on faster than it lifts, and the next line cuts the last trace to
        // exactly 0 once the pressure is gone.
        nitroFocus01 = Smooth.Towards(nitroFocus01, pressure, pressure > nitroFocus01 ? 8.5f : 4.5f, dt);
        if (nitroFocus01 < 0.001f && pressure <= 0f) nitroFocus01 = 0f;
    }

    void UpdateVoice(RadioVoice voice)
    {
        if (voice.Song == null) return;
        // The menu's level also holds in PreparingRace, so the menu song fades out without a jump
        // in volume. Speed counts only in a race, and only for songs that ask for it.
        float level = Mode != RadioMode.Race ? settings.menuVolume
            : settings.raceVolume * (voice.Song.reactToVehicleSpeed ? smoothedSpeedMultiplier : 1f);
        // The factors multiply, so a mute or a watched replay silences the song without stopping
        // it.
        voice.Follow(level * PlayerVolume * (dialogueActive ? settings.dialogueVolume : 1f) * garageDuck * replayDuck);
        voice.Muffle(nitroFocus01, settings.dialogueLowPassResponse);

        // A voice is freed only when it is meant to be silent, is not waiting for its natural end,
        // and has faded or played out.
        if (voice.EnvelopeTarget > 0f || voice.WaitForNaturalEnd || (!voice.IsSilent && !voice.HasPlayedOut)) return;
        // The place has to be read before the voice is cleared. At 44100 Hz, a song saved at
        // sample 441000 that fades for 2 s more comes back near 529200, where it was last heard.
        if (Mode == RadioMode.PreparingRace && voice.Song == savedMenu.Song) savedMenu = new(voice.Song, voice.Source.TimeSamples);
        voice.StopAndClear();
    }

    /// <summary>Where a song was left, so that it can come back there.</summary>
    readonly record struct Bookmark(RadioSongDefinition? Song, int TimeSamples)
    {
        [MemberNotNullWhen(true, nameof(Song))]
        public bool IsPlayable => Song?.IsPlayable == true;

        /// <summary>
        /// The cast keeps this from being a whole-number division. A clip of 180 s at 44100 Hz left
        /// at sample 441000 has 170 s remaining; an empty bookmark has 0.
        /// </summary>
        public float RemainingSeconds => IsPlayable ? Song.Clip.Length - TimeSamples / (float)Song.Clip.Frequency : 0f;
    }
}
