/*
 * Picks the songs of menus and races and moves the radio between its modes. The game manager's
 * events drive it: race preparation notes the menu song's place in savedMenu and fades to silence,
 * the start of the race brings in a race song, and the finish returns to the noted place. Once a
 * frame HandleAutomaticAdvance checks how much of the primary voice's song is left and arranges
 * what follows. Mode is set before StartSong is called, because the card's heading is read from it
 * there.
 */
using Vantor.Race;
using Vantor.Story;

namespace Vantor.Audio;

// What plays in menus and races, and what follows when a song ends.
public sealed partial class RadioController
{
    GameManager? boundGameManager;
    RadioSongDefinition? queuedRaceOverride;
    Bookmark savedMenu;

    public event Action<RadioMode> ModeChanged;

    public RadioMode Mode
    {
        get;
        private set
        {
            // Setting the same mode again raises nothing. The field is written before the event,
            // so a handler that reads Mode sees the new one.
            if (field == value) return;
            field = value;
            ModeChanged.Raise(value);
        }
    }

    public string CardContext => Mode == RadioMode.Race ? "RACE RADIO" : "VANTOR RADIO";

    public static void SetCardsSuppressed(bool suppress)
    {
        RadioNowPlayingPresenter.SetSuppressed(suppress);
        Log.Info(suppress ? "[Radio] Now-playing card disabled for this session." : "[Radio] Now-playing card enabled.");
    }

    public void EnterMenuMode() => EnterMenuMode(firstBoot: false);

    /// <summary>The menu's song comes back where the last race broke it off.</summary>
    public void EnterMenuMode(bool firstBoot)
    {
        if (!EnsureInitialized()) return;
        bool interrupted = (dialogueActive && dialogueUsingOverride) || screenMusicActive || CutsceneMusicHeld;
        // Outside the first boot, a song held by a dialogue, screen or cutscene makes this call do
        // nothing, not even change Mode. Code that ends such an interruption must therefore clear
        // its flag before calling here.
        if (!firstBoot && (interrupted || (Mode == RadioMode.Menu && IsMenuSong(CurrentSong)))) return;
        if (!dialogueActive) ForgetDialogueBackground();
        screenBackground = default;

        // The saved place comes first, unless too little of the song is left. Next comes the
        // default song, only on a first boot without a story profile, and last the picker's
        // choice.
        Bookmark next = IsMenuSong(savedMenu.Song) && !IsAlmostOver(savedMenu) ? savedMenu : default;
        if (!next.IsPlayable && firstBoot && !StorySave.HasProfile) next = new(settings.defaultMenuSong, 0);
        if (!next.IsPlayable) next = new(picker.PickNextMenuSong(null), 0);
        // The mode changes even when no song is found; the early return then leaves whatever is
        // sounding as it was.
        Mode = RadioMode.Menu;
        if (!next.IsPlayable)
        {
            Log.Warning("[Radio] No playable menu song is configured.");
            return;
        }
        float fadeIn = next.Song.FadeInOr(firstBoot ? settings.initialMenuFadeInSeconds : settings.returnToMenuFadeInSeconds);
        StartSong(next.Song, fadeIn, settings.raceFinishFadeOutSeconds, next.TimeSamples, showCard: true);
        // A saved place serves once. Unless a race preparation notes a new one, the next return
        // plays this song from its beginning.
        savedMenu = next with { TimeSamples = 0 };
    }

    public void PrepareForRace()
    {
        if (!EnsureInitialized() || Mode == RadioMode.PreparingRace) return;
        DropCutsceneHold();
        // This has to come before FadeOutAll, which clears primary and with it CurrentSong and
        // Now. The song runs on while it fades, and UpdateVoice later moves the saved place to
        // where it fell silent.
        if (Mode == RadioMode.Menu && IsMenuSong(CurrentSong)) savedMenu = Now;
        Mode = RadioMode.PreparingRace;
        FadeOutAll(settings.enterRaceFadeOutSeconds);
    }

    public void StartRaceMusic(RadioSongDefinition? requestedSong = null)
    {
        if (!EnsureInitialized()) return;
        DropCutsceneHold();
        RadioSongDefinition?[] named = [requestedSong, queuedRaceOverride, StoryRaceContext.Active?.MusicOverride];
        // The first playable entry wins: the caller's song, then the queued one, then the story's.
        // The picker is asked only when none of them can be played.
        RadioSongDefinition? song = Array.Find(named, song => song?.IsPlayable == true) ?? picker.PickRaceSong(CurrentSong);
        // The queue is emptied even if the caller's song won, so an override lasts for one race
        // start at most.
        queuedRaceOverride = null;
        Mode = RadioMode.Race;
        if (song == null) Log.Warning("[Radio] No playable race song is configured.");
        else StartSong(song, song.FadeInOr(settings.raceStartFadeInSeconds), settings.raceSongCrossfadeSeconds, showCard: true);
    }

    /// <summary>A run whose results have been shown goes on.</summary>
    public void ReturnToRace()
    {
        if (Mode == RadioMode.Menu && boundGameManager is { CurrentState: GameState.Racing }) StartRaceMusic();
    }

    public void QueueRaceSongOverride(RadioSongDefinition song) => queuedRaceOverride = song;

    public void Skip(bool ignoreMenuSetting = false)
    {
        if (settings == null || Paused || CutsceneMusicHeld) return;
        if (Mode == RadioMode.Race) StartNextRaceSong(settings.raceSongCrossfadeSeconds);
        else if (Mode == RadioMode.Menu && (ignoreMenuSetting || settings.allowManualSkipInMenu))
            StartNextMenuSong(settings.menuSongEndFadeSeconds);
    }

    /// <summary>By its id or a part of its title, in any case.</summary>
    public bool PlaySongById(string id)
    {
        // Mode stays as it is: a race song asked for in the menu plays at menu volume, and a menu
        // song follows it.
        if (!EnsureInitialized() || FindSong(id) is not { IsPlayable: true } song) return false;
        float fade = Mode == RadioMode.Race ? settings.raceSongCrossfadeSeconds : settings.menuSongFadeInSeconds;
        StartSong(song, fade, fade, showCard: true);
        return true;
    }

    public IEnumerable<RadioSongDefinition> EnumerateSongs() =>
        settings?.menuSongs.Prepend(settings.defaultMenuSong).Concat(settings.raceSongs).Where(song => song != null) ?? [];

    /// <summary>
    /// The first song in EnumerateSongs order that matches either way is taken, so a title match
    /// early in the list comes before an exact id further on.
    /// </summary>
    RadioSongDefinition? FindSong(string id) => string.IsNullOrWhiteSpace(id) ? null : EnumerateSongs().FirstOrDefault(song =>
        song.Id.Equals(id, StringComparison.OrdinalIgnoreCase) || song.Title.Contains(id, StringComparison.OrdinalIgnoreCase));

    // It would give way to the next one while its card still names it.
    bool IsAlmostOver(Bookmark song) =>
        song.RemainingSeconds < settings.returnToMenuFadeInSeconds + settings.nowPlayingHoldSeconds + settings.menuSongEndFadeSeconds;

    bool IsMenuSong(RadioSongDefinition? song) => song != null && (song == settings.defaultMenuSong || settings.menuSongs.Contains(song));

    /// <summary>
    /// OnFrame calls this with the current manager, so it returns at once when nothing has changed.
    /// Otherwise the old manager's events are let go before the new one's are taken; null only lets
    /// go.
    /// </summary>
    void BindGameManager(GameManager? manager)
    {
        if (manager == boundGameManager) return;
        boundGameManager?.RacePreparationStarted -= PrepareForRace;
        boundGameManager?.RaceStarted -= OnRaceStarted;
        boundGameManager?.StateChanged -= OnStateChanged;
        boundGameManager = manager;
        manager?.RacePreparationStarted += PrepareForRace;
        manager?.RaceStarted += OnRaceStarted;
        manager?.StateChanged += OnStateChanged;
    }

    void OnRaceStarted() => StartRaceMusic();

    void OnStateChanged(GameState state)
    {
        if (state == GameState.Finished) EnterMenuMode();
    }

    // A song that ran out during a long frame is followed like any other; a cutscene's own begins again for whoever reads slowly.
    void HandleAutomaticAdvance()
    {
        if (Paused || CurrentSong == null || !(primary.Source.IsPlaying || primary.HasPlayedOut)) return;
        if (CutsceneMusicHeld)
        {
            if (primary.HasPlayedOut) StartSong(CurrentSong, settings.menuSongFadeInSeconds, 0f);
            return;
        }
        float remaining = primary.RemainingSeconds;
        // The old song is asked to fade over exactly what it has left. With a crossfade of 3 s and
        // 2.98 s remaining, that is 2.98 s; the floor of 0.01 s covers a song already at its end.
        if (Mode == RadioMode.Race && remaining <= settings.raceSongCrossfadeSeconds) StartNextRaceSong(Math.Max(remaining, 0.01f));
        if (Mode != RadioMode.Menu) return;
        // Menu songs do not overlap here: the old one fades into its own end, and the next begins
        // once it has played out. A voice already waiting for that end is not told to fade again.
        if (primary.HasPlayedOut) StartNextMenuSong(0f);
        else if (!primary.WaitForNaturalEnd && remaining <= settings.menuSongEndFadeSeconds) primary.FadeToNaturalEnd();
    }

    /// <summary>
    /// If the picker finds nothing, StartSong returns early and the current song is left alone.
    /// </summary>
    void StartNextRaceSong(float fadeOut) =>
        StartSong(picker.PickRaceSong(CurrentSong), settings.raceSongCrossfadeSeconds, fadeOut, showCard: true);

    void StartNextMenuSong(float fadeOut) =>
        StartSong(picker.PickNextMenuSong(CurrentSong), settings.menuSongFadeInSeconds, fadeOut, showCard: true);
}
