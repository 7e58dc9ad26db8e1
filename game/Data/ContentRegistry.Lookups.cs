/*
 * Finds content by id and decides which wheel, exhaust and steering wheel count as the default.
 * The lookups by id go through Find, which answers null for a blank id before it touches a
 * catalogue; otherwise it reads the cached array, and the first such read loads that kind. The
 * default checks also serve the catalogues themselves, as SteeringWheels filters with one of them
 * while it is being built.
 */
using Vantor.Cutscenes;

namespace Vantor.Data;

public static partial class ContentRegistry
{
    public const string DefaultWheelId = "wheel_cheap";
    public const string DefaultWheelDisplayName = "Rusty Steelie";
    public const string DefaultSteeringWheelId = "default";

    /// <summary>
    /// Searches only the rims that are not exclusive. Without a match it takes the first by
    /// displayed name, and null if there are none.
    /// </summary>
    public static WheelDefinition? DefaultWheel => Array.Find(Wheels, IsDefaultWheel) ?? Wheels.FirstOrDefault();
    /// <summary>
    /// Filters into a new array on every read, so keep the result when looping.
    /// </summary>
    public static WheelDefinition[] PurchasableWheels => Array.FindAll(Wheels, wheel => !IsDefaultWheel(wheel));

    // Those marked as the default sort first.
    public static ExhaustDefinition? DefaultExhaust => Exhausts.FirstOrDefault();

    /// <summary>
    /// Id, asset name or displayed name is enough, so another rim shown under the default's
    /// displayed name would also count as default and drop out of PurchasableWheels.
    /// </summary>
    public static bool IsDefaultWheel([NotNullWhen(true)] WheelDefinition? wheel) => wheel != null
        && (Ids.SameIgnoringCase(wheel.Id, DefaultWheelId)
            || Ids.SameIgnoringCase(wheel.Name, DefaultWheelId)
            || Ids.SameIgnoringCase(wheel.DisplayName, DefaultWheelDisplayName));

    /// <summary>
    /// Must not read SteeringWheels: that catalogue calls this while still unset, and would start
    /// building itself again without end.
    /// </summary>
    public static bool IsDefaultSteeringWheel([NotNullWhen(true)] SteeringWheelDefinition? wheel) =>
        wheel != null && (wheel.IsDefault || Ids.SameIgnoringCase(wheel.Id, DefaultSteeringWheelId));

    /// <summary>The wings that fit a car, its own factory wing first.</summary>
    public static SpoilerDefinition[] SpoilersFor(CarDefinition car) =>
        [.. Spoilers.Where(spoiler => spoiler.HasFitOn(car)).OrderBy(spoiler => spoiler.Id != car.FactoryWingId)];

    public static CarDefinition? GetCarById(string? id) => Find(id, () => Cars);

    public static TrackDefinition? GetTrackById(string? id) => Find(id, () => Tracks);

    /// <summary>
    /// Looks through AllWheels, so that an exclusive rim is found too, although Wheels leaves it
    /// out.
    /// </summary>
    public static WheelDefinition? GetWheelById(string? id) => Find(id, () => AllWheels);

    public static BotDriverDefinition? GetBotDriverById(string? id) => Find(id, () => BotDrivers);

    public static UnknownDriverDefinition? GetUnknownDriverById(string? id) => Find(id, () => UnknownDrivers);

    public static CareerChallengeDefinition? GetCareerChallengeById(string? id) => Find(id, () => CareerChallenges);

    /// <summary>
    /// An id found in both catalogues gives the ordinary sticker, as the crew ones are searched
    /// only after a miss.
    /// </summary>
    public static StickerDefinition? GetStickerById(string? id) => Find(id, () => Stickers) ?? Find(id, () => CrewStickers);

    /// <summary>
    /// The default wheel is not in this catalogue, so its id gives null just as an unknown one
    /// does.
    /// </summary>
    public static SteeringWheelDefinition? GetSteeringWheelById(string? id) => Find(id, () => SteeringWheels);

    public static ExhaustDefinition? GetExhaustById(string? id) => Find(id, () => Exhausts);

    public static SpoilerDefinition? GetSpoilerById(string? id) => Find(id, () => Spoilers);

    public static HangerDefinition? GetHangerById(string? id) => Find(id, () => Hangers);

    public static TeamDefinition? GetTeamById(string? id) => Find(id, () => Teams);

    public static CharacterDefinition? GetCharacterById(string? id) => Find(id, () => Characters);

    public static DialogueDefinition? GetDialogueById(string? id) => Find(id, () => Dialogues);

    public static CutsceneDefinition? GetCutsceneById(string? id) => Find(id, () => Cutscenes);

    public static StoryChapterDefinition? GetStoryChapterById(string? id) => Find(id, () => StoryChapters);

    public static StoryMissionDefinition? GetStoryMissionById(string? id) => Find(id, () => StoryMissions);

    // The catalogue comes as a function so that a blank id loads nothing.
    static T? Find<T>(string? id, Func<T[]> catalogue) where T : class, IIdentified =>
        string.IsNullOrWhiteSpace(id) ? null : Ids.Find(catalogue(), id);
}
