/*
 * Loads, sorts and caches the game's authored content, mostly as one array for each kind. A
 * property asks Assets for its folder on first read, orders the result and keeps it in the shared
 * Catalogues object; later reads return that same array. Wheels goes through AllWheels instead of
 * loading its folder again. Reload, which also runs on GameLoop.Resetting, replaces the Catalogues
 * object, so that the next read of a kind builds it anew. Lists sorted by displayed names keep
 * their old order after a change of language until Reload is called.
 */
using Vantor.Cutscenes;

namespace Vantor.Data;

/// <summary>Where the game finds its authored content. Each kind loads on first use; the arrays are shared, so never change one.</summary>
public static partial class ContentRegistry
{
    /// <summary>
    /// These folder names go to Assets.LoadAll as they stand, so a name and the place of its assets
    /// must change together.
    /// </summary>
    public const string CarsPath = "Cars";
    public const string TracksPath = "Tracks";
    public const string WheelsPath = "Wheels";
    public const string BotDriversPath = "BotDrivers";
    public const string UnknownDriversPath = "UnknownDrivers";
    public const string CareerChallengesPath = "CareerChallenges";
    public const string CareerEventsPath = "CareerEvents";
    public const string StickersPath = "Stickers";
    public const string CrewStickersPath = "CrewStickers";
    public const string SteeringWheelsPath = "SteeringWheels";
    public const string ExhaustsPath = "Exhausts";
    public const string SpoilersPath = "Spoilers";
    public const string HangersPath = "Hangers";
    public const string TeamsPath = "Teams";
    public const string CharactersPath = "Characters";
    public const string DialoguesPath = "Dialogues";
    public const string CutscenesPath = "Cutscenes";
    public const string StoryChaptersPath = "StoryChapters";
    public const string StoryMissionsPath = "StoryMissions";

    /// <summary>
    /// Replaced as a whole and never emptied field by field. An array that a caller took before a
    /// Reload therefore stays intact, but is no longer the one handed out here.
    /// </summary>
    static Catalogues loaded = new();

    /// <summary>
    /// Runs once, before the first use of a static member other than the constants, so the handler
    /// is added a single time and needs no start-up call.
    /// </summary>
    static ContentRegistry() => GameLoop.Resetting += Reload;

    /// <summary>
    /// An empty result is cached as well, since only null makes ??= load again.
    /// </summary>
    public static CarDefinition[] Cars => loaded.Cars ??= [.. All<CarDefinition>(CarsPath).OrderBy(car => car.DisplayName, Alphabet)];

    public static TrackDefinition[] Tracks =>
        loaded.Tracks ??= [.. All<TrackDefinition>(TracksPath).OrderBy(track => track.DisplayName, Alphabet)];

    /// <summary>
    /// Includes the exclusive rims. Wheels filters this list and keeps its order, so it needs no
    /// sorting of its own.
    /// </summary>
    public static WheelDefinition[] AllWheels =>
        loaded.AllWheels ??= [.. All<WheelDefinition>(WheelsPath).OrderBy(wheel => wheel.DisplayName, Alphabet)];

    /// <summary>The rims that are not exclusive.</summary>
    public static WheelDefinition[] Wheels => loaded.Wheels ??= [.. AllWheels.Where(wheel => !wheel.Exclusive)];

    public static BotDriverDefinition[] BotDrivers =>
        loaded.BotDrivers ??= [.. All<BotDriverDefinition>(BotDriversPath).OrderBy(driver => driver.DisplayName, Alphabet)];

    /// <summary>
    /// DriverArtwork.UnknownFace picks by hash modulo the length of this array, so order and count
    /// decide which face a stranger gets. A hash of 12 gives index 2 among five faces but index 0
    /// among six: adding, removing or reordering faces changes who looks like whom.
    /// </summary>
    public static UnknownDriverDefinition[] UnknownDrivers => loaded.UnknownDrivers ??=
        [.. All<UnknownDriverDefinition>(UnknownDriversPath).OrderBy(face => face.Order).ThenBy(face => face.Id, Alphabet)];

    /// <summary>
    /// A challenge without a track sorts under an empty name and so comes before those with one.
    /// Within a track, mode goes before tier.
    /// </summary>
    public static CareerChallengeDefinition[] CareerChallenges => loaded.CareerChallenges ??=
    [
        .. All<CareerChallengeDefinition>(CareerChallengesPath)
            .OrderBy(challenge => challenge.Track?.DisplayName ?? "", Alphabet)
            .ThenBy(challenge => challenge.Mode)
            .ThenBy(challenge => challenge.Tier),
    ];

    /// <summary>
    /// Pins of equal order are told apart by an ordinal comparison of ids, which does not depend on
    /// the language.
    /// </summary>
    public static CareerEventDefinition[] CareerEvents => loaded.CareerEvents ??=
        [.. All<CareerEventDefinition>(CareerEventsPath).OrderBy(pin => pin.Order).ThenBy(pin => pin.Id, StringComparer.Ordinal)];

    public static StickerDefinition[] Stickers => loaded.Stickers ??=
    [
        .. All<StickerDefinition>(StickersPath)
            .OrderBy(sticker => sticker.Category, Alphabet)
            .ThenBy(sticker => sticker.DisplayName, Alphabet),
    ];

    /// <summary>
    /// Kept apart from Stickers, so code that lists only Stickers does not offer these;
    /// GetStickerById searches both.
    /// </summary>
    public static StickerDefinition[] CrewStickers =>
        loaded.CrewStickers ??= [.. All<StickerDefinition>(CrewStickersPath).OrderBy(sticker => sticker.DisplayName, Alphabet)];

    /// <summary>Without the default one: having chosen none means the car's own.</summary>
    public static SteeringWheelDefinition[] SteeringWheels => loaded.SteeringWheels ??=
    [
        .. All<SteeringWheelDefinition>(SteeringWheelsPath)
            .Where(wheel => !IsDefaultSteeringWheel(wheel))
            .OrderBy(wheel => wheel.DisplayName, Alphabet),
    ];

    /// <summary>
    /// False sorts before true, so negating IsDefault brings the marked exhausts to the front.
    /// DefaultExhaust relies on this and takes the first entry; if none is marked, that is the
    /// first by displayed name.
    /// </summary>
    public static ExhaustDefinition[] Exhausts => loaded.Exhausts ??=
        [.. All<ExhaustDefinition>(ExhaustsPath).OrderBy(exhaust => !exhaust.IsDefault).ThenBy(exhaust => exhaust.DisplayName, Alphabet)];

    public static SpoilerDefinition[] Spoilers =>
        loaded.Spoilers ??= [.. All<SpoilerDefinition>(SpoilersPath).OrderBy(spoiler => spoiler.DisplayName, Alphabet)];

    public static HangerDefinition[] Hangers =>
        loaded.Hangers ??= [.. All<HangerDefinition>(HangersPath).OrderBy(hanger => hanger.DisplayName, Alphabet)];

    public static TeamDefinition[] Teams =>
        loaded.Teams ??= [.. All<TeamDefinition>(TeamsPath).OrderBy(team => team.Order).ThenBy(team => team.DisplayName, Alphabet)];

    /// <summary>
    /// Characters without a team come last, as int.MaxValue stands in for the team's order. The
    /// order matters beyond menus: DriverArtwork.CharacterFor keeps the first character whose
    /// driver's name is a prefix, so an earlier one wins when several match.
    /// </summary>
    public static CharacterDefinition[] Characters => loaded.Characters ??=
    [
        .. All<CharacterDefinition>(CharactersPath)
            .OrderBy(character => character.Team?.Order ?? int.MaxValue)
            .ThenBy(character => character.OrderInTeam)
            .ThenBy(character => character.DisplayName, Alphabet),
    ];

    public static DialogueDefinition[] Dialogues =>
        loaded.Dialogues ??= [.. All<DialogueDefinition>(DialoguesPath).OrderBy(dialogue => dialogue.Id, Alphabet)];

    public static CutsceneDefinition[] Cutscenes =>
        loaded.Cutscenes ??= [.. All<CutsceneDefinition>(CutscenesPath).OrderBy(scene => scene.id, Alphabet)];

    /// <summary>
    /// Season outranks order, so chapter 5 of season 1 comes before chapter 1 of season 2. The
    /// asset name settles ties the same way in every language.
    /// </summary>
    public static StoryChapterDefinition[] StoryChapters => loaded.StoryChapters ??=
    [
        .. All<StoryChapterDefinition>(StoryChaptersPath)
            .OrderBy(chapter => chapter.Season)
            .ThenBy(chapter => chapter.Order)
            .ThenBy(chapter => chapter.Name, StringComparer.Ordinal),
    ];

    /// <summary>
    /// Follows the order of the chapters, then the mission's own. One without a chapter gets
    /// int.MaxValue twice and lands at the end.
    /// </summary>
    public static StoryMissionDefinition[] StoryMissions => loaded.StoryMissions ??=
    [
        .. All<StoryMissionDefinition>(StoryMissionsPath)
            .OrderBy(mission => mission.Chapter?.Season ?? int.MaxValue)
            .ThenBy(mission => mission.Chapter?.Order ?? int.MaxValue)
            .ThenBy(mission => mission.Order)
            .ThenBy(mission => mission.Id, StringComparer.Ordinal),
    ];

    /// <summary>
    /// A single asset, not a folder. If it is missing, null is not remembered, and each read tries
    /// to load it again.
    /// </summary>
    public static StarterCarLineup? StarterCarLineup =>
        loaded.StarterCarLineup ??= Assets.Load<StarterCarLineup>(StarterCarLineup.ResourcesPath);

    // Ignoring case keeps names in dictionary order also where the runtime brings no collation tables.
    static StringComparer Alphabet => StringComparer.CurrentCultureIgnoreCase;

    /// <summary>Everything loads again on its next use, sorted by the names of the language then in force.</summary>
    public static void Reload() => loaded = new();

    /// <summary>
    /// The properties copy the sorted result into a new array, so what Assets returns is not itself
    /// reordered.
    /// </summary>
    static T[] All<T>(string folder) where T : Asset => Assets.LoadAll<T>(folder);

    /// <summary>
    /// A null field means that the kind has not been loaded since the last Reload. A new kind needs
    /// its field here, not a static of its own, or Reload would leave it stale.
    /// </summary>
    sealed class Catalogues
    {
        public CarDefinition[] Cars;
        public TrackDefinition[] Tracks;
        public WheelDefinition[] AllWheels, Wheels;
        public BotDriverDefinition[] BotDrivers;
        public UnknownDriverDefinition[] UnknownDrivers;
        public CareerChallengeDefinition[] CareerChallenges;
        public CareerEventDefinition[] CareerEvents;
        public StickerDefinition[] Stickers, CrewStickers;
        public SteeringWheelDefinition[] SteeringWheels;
        public ExhaustDefinition[] Exhausts;
        public SpoilerDefinition[] Spoilers;
        public HangerDefinition[] Hangers;
        public TeamDefinition[] Teams;
        public CharacterDefinition[] Characters;
        public DialogueDefinition[] Dialogues;
        public CutsceneDefinition[] Cutscenes;
        public StoryChapterDefinition[] StoryChapters;
        public StoryMissionDefinition[] StoryMissions;
        public StarterCarLineup? StarterCarLineup;
    }
}
