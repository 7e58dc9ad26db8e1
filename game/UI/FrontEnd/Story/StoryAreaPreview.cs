/*
 * Colours the menu backdrop and stages a car for the story, and later takes both away again. Apply
 * does this at once, while Release only parks the instance in a static slot; the next ScreenShown
 * event then applies the plain look, unless an Apply has emptied the slot first. Colour and car
 * both start from the next mission, or from the front map event when no mission is left, and fall
 * back to the current chapter.
 */
using Vantor.Places;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.UI.FrontEnd;

/// <summary>Dresses the area behind a screen with the colour and the car of the driver whom the story is about.</summary>
public sealed class StoryAreaPreview(Type screenType, bool stageFeaturedCar)
{
    static readonly Color PlainTheme = new(0.8f, 0.2f, 0.22f);

    /// <summary>
    /// Shared by all instances, so an Apply from a different screen's preview cancels a waiting
    /// release too.
    /// </summary>
    static StoryAreaPreview? pendingRelease;

    MenuCarStage? carStage;
    MainMenuBackdrop? backdrop;

    /// <summary>
    /// Runs before the first instance exists, so a release cannot be parked before its handlers are
    /// attached, and they are attached once.
    /// </summary>
    static StoryAreaPreview()
    {
        GameLoop.Resetting += static () => pendingRelease = null;
        MenuUIManager.ScreenShown += static _ => pendingRelease?.Apply(storyFocused: false);
    }

    static MapEventDefinition? FrontEvent => StoryMissions.NextMission == null ? MapCareerEvents.FrontStory : null;

    static Color ThemeColor =>
        ((FrontEvent is { } story ? MapCareerEvents.FaceCharacter(story) : null) ?? StoryMissions.CurrentChapter?.IconCharacter)
        ?.ResolveAccentColor() ?? PlainTheme;

    static CarDefinition? PlayerCar => CarInventory.ActiveCarDefinition ?? StoryStarterCars.GetStarterCars().FirstOrDefault();

    public void Apply(bool storyFocused)
    {
        pendingRelease = null;
        ApplyNow(storyFocused);
    }

    /// <summary>
    /// Undresses the area once the next screen is shown, unless that dresses it itself: so nothing blinks between two hubs.
    /// </summary>
    public void Release() => pendingRelease = this;

    /// <summary>
    /// A next mission with artwork supplies its own car, to match its picture. Otherwise the front
    /// event's or chapter's driver is used if he has a preferred car, then the mission's car, and
    /// last the player's car without a livery.
    /// </summary>
    static (CarDefinition? Car, BotDriverDefinition? Livery) DisplayCar()
    {
        StoryMissionDefinition? next = StoryMissions.NextMission;
        if (next?.Artwork != null) return MissionArtworkCar(next);
        BotDriverDefinition? driver = FrontEvent is { } story
            ? MapCareerEvents.FaceDriver(story)
            : StoryMissions.CurrentChapter?.IconCharacter?.Driver;
        if (driver?.PreferredCar is { } car) return (car, driver);
        return next != null ? MissionArtworkCar(next) : (PlayerCar, null);
    }

    /// <summary>
    /// The car and the livery fall back separately: a race without a usable opponent can show its
    /// loaner car in the colours of the first pictured speaker.
    /// </summary>
    static (CarDefinition? Car, BotDriverDefinition? Livery) MissionArtworkCar(StoryMissionDefinition mission)
    {
        MissionStage? race = mission.PrimaryRaceStage;
        OpponentEntry? opponent = race?.Opponents.FirstOrDefault(entry => entry?.driver != null);
        BotDriverDefinition? driver = opponent?.driver ?? FirstArtSpeaker(mission)?.Driver ?? mission.Chapter?.IconCharacter?.Driver;
        return (opponent?.ResolveCar() ?? race?.LoanerCar ?? driver?.PreferredCar, driver);
    }

    static CharacterDefinition? FirstArtSpeaker(StoryMissionDefinition mission) => mission.Stages
        .SelectMany(stage => stage.Dialogue?.Lines ?? [])
        .Select(line => line.Speaker)
        .FirstOrDefault(speaker => speaker is { IsPlayer: false } && (speaker.fullBody != "" || speaker.portrait != ""));

    /// <summary>
    /// Unless the story is focused and this instance stages a car, the pair is null and null, which
    /// is passed on as the override.
    /// </summary>
    void ApplyNow(bool storyFocused)
    {
        ResolveReferences();
        if (storyFocused) backdrop?.SetThemeTint(ThemeColor);
        else backdrop?.ClearThemeTint();
        (CarDefinition? car, BotDriverDefinition? livery) = storyFocused && stageFeaturedCar ? DisplayCar() : default;
        carStage?.SetCarOverride(car, livery);
    }

    /// <summary>
    /// Both references are looked up again as soon as one has died. Either may stay null when the
    /// area is absent, hence the null checks in ApplyNow.
    /// </summary>
    void ResolveReferences()
    {
        if (carStage.IsAlive() && backdrop.IsAlive()) return;
        Node? area = MenuAreaManager.Instance?.AreaFor(screenType)?.Node;
        (carStage, backdrop) = (area?.FindInChildren<MenuCarStage>(), area?.FindInChildren<MainMenuBackdrop>());
    }
}
