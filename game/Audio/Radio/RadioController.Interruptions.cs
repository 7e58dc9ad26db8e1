using Vantor.Story.Dialogue;
using Vantor.UI.Framework;

namespace Vantor.Audio;

// Screens, dialogues and cutscenes with music of their own. Each keeps what it broke off, and brings it back at that place.
public sealed partial class RadioController
{
    public const float CutsceneDropOutSeconds = 0.3f;

    Bookmark screenBackground, dialogueBackground, cutsceneBackground;
    bool screenMusicActive, dialogueActive, dialogueUsingOverride, cutsceneEndsWithDialogue;

    public bool CutsceneMusicHeld { get; private set; }

    /// <summary>In the menus only. Without a song the screen is silent.</summary>
    public void EnterScreenMusic(RadioSongDefinition song)
    {
        if (!EnsureInitialized() || Mode != RadioMode.Menu) return;
        if (!screenMusicActive) (screenMusicActive, screenBackground) = (true, IsMenuSong(CurrentSong) ? Now : default);
        if (song is not { IsPlayable: true }) FadeOutAll(settings.screenMusicFadeOutSeconds);
        else if (song != CurrentSong)
            StartSong(song, settings.screenMusicFadeInSeconds, settings.screenMusicFadeOutSeconds, showCard: true);
    }

    public void ExitScreenMusic()
    {
        if (!screenMusicActive) return;
        Bookmark background = screenBackground;
        (screenMusicActive, screenBackground) = (false, default);
        if (Mode != RadioMode.Menu) return;
        if (background.IsPlayable) Resume(background, settings.screenMusicFadeInSeconds, settings.screenMusicFadeOutSeconds);
        else EnterMenuMode();
    }

    public void HandleDialogueStarted(DialogueDefinition dialogue)
    {
        if (!EnsureInitialized()) return;
        if (!dialogueActive && !CutsceneMusicHeld) (dialogueBackground, dialogueUsingOverride) = (Now, false);
        dialogueActive = true;
        SetFadeSeconds(settings.dialogueFadeOutSeconds);
        if (CutsceneMusicHeld) dialogueUsingOverride = false;
        else if (dialogue?.Music is { IsPlayable: true } song) PlayDialogueSong(song);
        else if (dialogueUsingOverride) RestoreDialogueBackground();
    }

    public void HandleDialogueProgressed(DialogueDefinition dialogue, int lineIndex)
    {
        if (dialogueActive && dialogue?.lines?.ElementAtOrDefault(lineIndex)?.Music is { IsPlayable: true } song) PlayDialogueSong(song);
    }

    public void HandleDialogueFinished(DialogueDefinition dialogue)
    {
        // A dialogue that still plays is the next one, which the end of this one has begun.
        if (!dialogueActive || DialoguePlayer.IsPlaying) return;
        dialogueActive = false;
        if (dialogueUsingOverride && !CutsceneMusicHeld) RestoreDialogueBackground();
        ForgetDialogueBackground();
        if (CutsceneMusicHeld && cutsceneEndsWithDialogue) ReleaseCutsceneSong(0f);
        else SetFadeSeconds(settings.dialogueFadeInSeconds);

        // After the last word before a race, the menus' song would swell only until the road is there: it fades from its dip instead.
        if (MenuNavigator.Instance?.IsRaceLoading() != true) return;
        PrepareForRace();
        SetFadeSeconds(settings.enterRaceFadeOutSeconds / (settings.menuVolume * settings.dialogueVolume));
    }

    /// <param name="hold">False gives the radio back as soon as the running dialogue ends.</param>
    public void PlayCutsceneSong(RadioSongDefinition? song, float fade, bool hold)
    {
        if (!EnsureInitialized()) return;
        if (!CutsceneMusicHeld) cutsceneBackground = dialogueActive ? dialogueBackground : Now;
        (dialogueUsingOverride, CutsceneMusicHeld, cutsceneEndsWithDialogue) = (false, true, !hold);
        if (song is not { IsPlayable: true }) FadeOutAll(fade);
        else if (!IsSounding(song)) StartSong(song, fade, fade);
    }

    public void DropOutCutsceneMusic(float seconds, bool hold) => PlayCutsceneSong(null, seconds, hold);

    /// <param name="fade">0 takes the fades of a dialogue.</param>
    public void ReleaseCutsceneSong(float fade)
    {
        if (!CutsceneMusicHeld) return;
        Bookmark background = cutsceneBackground;
        DropCutsceneHold();
        (float fadeIn, float fadeOut) = fade > 0f ? (fade, fade) : (settings.dialogueFadeInSeconds, settings.dialogueFadeOutSeconds);
        if (Mode == RadioMode.PreparingRace) FadeOutAll(fadeOut);
        else if (Mode == RadioMode.Menu && !IsMenuSong(background.Song)) EnterMenuMode();
        else if (Mode == RadioMode.Race && IsMenuSong(background.Song)) Resume(new(picker.PickRaceSong(null), 0), fadeIn, fadeOut);
        else Resume(background, fadeIn, fadeOut);
    }

    bool IsSounding(RadioSongDefinition song) => song == CurrentSong && primary.EnvelopeTarget > 0f;

    // An interruption with the very song that was playing has broken nothing off.
    void Resume(Bookmark place, float fadeIn, float fadeOut)
    {
        if (!place.IsPlayable) FadeOutAll(fadeOut);
        else if (IsSounding(place.Song)) return;
        else if (Mode == RadioMode.Menu && IsAlmostOver(place)) StartNextMenuSong(fadeOut);
        else StartSong(place.Song, fadeIn, fadeOut, place.TimeSamples);
    }

    // Under a cutscene's hold, a song that the cutscene is fading out keeps the cutscene's pace.
    void SetFadeSeconds(float seconds)
    {
        foreach (RadioVoice voice in voices)
            if (!CutsceneMusicHeld || voice.EnvelopeTarget > 0f) voice.FadeSeconds = seconds;
    }

    void PlayDialogueSong(RadioSongDefinition song)
    {
        if (!IsSounding(song)) StartSong(song, settings.dialogueFadeOutSeconds, settings.dialogueFadeOutSeconds);
        if (!CutsceneMusicHeld) dialogueUsingOverride = song != dialogueBackground.Song;
    }

    // The mode may have changed under the dialogue, and then what it broke off no longer fits.
    void RestoreDialogueBackground()
    {
        dialogueUsingOverride = false;
        bool wasMenuSong = IsMenuSong(dialogueBackground.Song);
        if (Mode == RadioMode.Menu && !wasMenuSong)
        {
            ForgetDialogueBackground();
            EnterMenuMode();
        }
        else if (Mode == RadioMode.Race && wasMenuSong)
        {
            StartSong(picker.PickRaceSong(null), settings.raceSongCrossfadeSeconds, settings.dialogueFadeOutSeconds);
        }
        else
        {
            Resume(dialogueBackground, settings.dialogueFadeInSeconds, settings.dialogueFadeOutSeconds);
        }
    }

    void ForgetDialogueBackground() => (dialogueBackground, dialogueUsingOverride) = (default, false);

    void DropCutsceneHold() => (CutsceneMusicHeld, cutsceneEndsWithDialogue, cutsceneBackground) = (false, false, default);
}
