using System.Reflection;
using System.Reflection.Emit;
using Vantor.App;

namespace Vantor.Tests.App;

/// <summary>Inside the game calls run downwards. This reads the compiled code, so that comments don't count.</summary>
public sealed class FloorTests
{
    static readonly string[][] Floors =
    [
        ["Economy", "Data", "Save", "Localization"],
        ["Vehicle", "Car", "BodySculpt", "Track", "Environment", "Audio", "Rendering"],
        ["Story", "SideWork", "Race", "Replay", "Multiplayer", "AI", "Online"],
        ["UI", "CityMap", "Cutscenes", "Places"],
    ];

    const BindingFlags Own =
        BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    static readonly Dictionary<short, OpCode> Codes =
        typeof(OpCodes).GetFields().Select(field => (OpCode)field.GetValue(null)).ToDictionary(code => code.Value);

    /// <summary>What the run is about, the career, the time, and how a rule shows something, each with its small records: known on every floor.</summary>
    static readonly HashSet<string> KnownEverywhere =
    [
        "StoryRaceContext", "RecordsRaceContext", "RaceConfig", "StoryRaceMode", "GameManager", "GameState", "LastRaceReplayManager",
        "StorySave", "StorySaveData", "SideWorkSaveData", "SideWorkOffer", "SideRegular", "SideGrudge", "StoryClock", "MenuNavigator",
        "MenuUIManager", "RunTicket", "RunKind", "PopupService", "PopupRequest", "PopupHandle", "PopupButtonDefinition",
        "PopupActionContext", "PopupCloseReason", "RewardPopup", "LevelUpPopup", "LevelUpRequest", "ComingSoonNotice", "DialoguePlayer",
        "CutsceneRunner", "CutsceneDefinition", "CutsceneStep", "CutsceneOutcome", "CutsceneEase", "TutorialHighlighter",
        "TutorialHighlight", "RacingHudScreenView",
    ];

    /// <summary>Each class that still calls upwards, and whom. A line may leave this list; none may join it.</summary>
    static readonly string[] StillUpwards =
    [
        "AdRewards: PrologueProgress",
        "CarJoystickDriver_V2: NitroButton",
        "CarWindLinesController: ChaseCameraController",
        "Chauffeur: DitheredMenuTransition, HoldToSkip",
        "CloudSyncRuntime: OnlineStatus",
        "ContentLocks: ProceduralEngineAudio",
        "DailyMissions: MapCareerEvents",
        "DialogueUIController: CalledTitle, CornerNoteSettings, CutsceneHost, Plate",
        "DriftBattlePrototypeController: DriftBattleHud, RaceCutsceneWorld",
        "DriftRecordZoneRun: DriftBattleHud",
        "EconomyTelemetry: RaceCycle",
        "FriendLobbyTracker: FriendsScreenView, OnlineMultiplayerPopup",
        "FriendsCoordinator: FriendsScreenView, PostRaceScreenView",
        "GameManager: MenuAreaManager, RaceCutsceneWorld, RacingArea",
        "IntentDispatcher: OnlineMultiplayerPopup",
        "MapCareerEvents: GarageScreenView, RewardOverlays",
        "PartsRunDirector: DitheredMenuTransition",
        "PartsRunHud: ArcadeText, HudText, ShownFade",
        "PictureLayer: GraphicSkins, KeyArtBackdrop",
        "PlayGamesSnapshots: ServerScope",
        "PrizePoolBuilder: CouponTicketView",
        "ProfileBadges: MapCareerEvents",
        "RaceAudioListenerFollower: ChaseCameraController, RaceService`1, ReplayCameraController",
        "RadioNowPlayingPresenter: MarqueeLabel, PointerTapRelay",
        "ReplaySourceBinder: MenuAreaManager, RacingArea",
        "SafeMoment: RewardOverlays",
        "StoryMarket: CarPreviewAngle, CarPreviewRequest, ShopPhotoAngles, UsedStageLook",
        "StrapBarView: BarFill",
        "TuneUpOffer: MapCareerEvents",
        "TutorialPacing: RaceFeedbackHudView",
        "WatchedCar: DriftBattlePrototypeController, RaceService`1, ReplayActor",
        "WinScene: RaceCutsceneWorld",
    ];

    [Fact]
    public void NoOtherClassCallsUpwards()
    {
        var upwards = new SortedDictionary<string, SortedSet<string>>(StringComparer.Ordinal);
        foreach (Type type in typeof(GameStartup).Assembly.GetTypes())
        {
            foreach (Type named in NamedBy(type).Select(Outermost).Where(named => IsAbove(named, type)))
            {
                string caller = Outermost(type).Name;
                if (!upwards.TryGetValue(caller, out var callees)) upwards[caller] = callees = new(StringComparer.Ordinal);
                callees.Add(named.Name);
            }
        }
        Assert.Equal(StillUpwards, upwards.Select(caller => $"{caller.Key}: {string.Join(", ", caller.Value)}"));
    }

    static bool IsAbove(Type named, Type type) =>
        named.Assembly == type.Assembly && FloorOf(named) > FloorOf(type)
            && !KnownEverywhere.Contains(named.Name) && !IsDescribed(named, type);

    /// <summary>A definition names the records of what it describes, such as an engine's sound or a car's stickers.</summary>
    static bool IsDescribed(Type named, Type type) =>
        type.Namespace == "Vantor.Data" && (FloorOf(named) == 1 || named.Name is "RaceDifficultyProfile" or "MapEventKind");

    /// <summary>Null for <c>App</c>, which stands beside the house: it starts everybody, and everybody may ask it.</summary>
    static int? FloorOf(Type type)
    {
        if (type.Namespace?.Split('.') is not ["Vantor", var subject, ..]) return null;
        int floor = Array.FindIndex(Floors, subjects => subjects.Contains(subject));
        return floor < 0 ? null : floor;
    }

    static Type Outermost(Type type)
    {
        while (type.DeclaringType != null) type = type.DeclaringType;
        return type;
    }

    static IEnumerable<Type> NamedBy(Type type)
    {
        IEnumerable<Type> named = [type.BaseType, .. type.GetInterfaces(), .. type.GetFields(Own).Select(field => field.FieldType)];
        foreach (MethodBase method in (IEnumerable<MethodBase>)[.. type.GetMethods(Own), .. type.GetConstructors(Own)])
            named = named.Concat(method.GetParameters().Select(parameter => parameter.ParameterType)).Concat(NamedIn(method));
        return named.SelectMany(Parts);
    }

    static IEnumerable<Type> Parts(Type type)
    {
        if (type == null || type.IsGenericParameter) return [];
        if (type.HasElementType) return Parts(type.GetElementType());
        return type.IsGenericType ? [type.GetGenericTypeDefinition(), .. type.GetGenericArguments().SelectMany(Parts)] : [type];
    }

    static IEnumerable<Type> NamedIn(MethodBase method)
    {
        byte[] code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        Type[] ofType = method.DeclaringType.IsGenericType ? method.DeclaringType.GetGenericArguments() : null;
        Type[] ofMethod = method.IsGenericMethod ? method.GetGenericArguments() : null;
        for (int at = 0; at < code.Length;)
        {
            short value = code[at++];
            if (value == 0xFE) value = (short)(0xFE00 | code[at++]);
            OperandType operand = Codes[value].OperandType;
            if (operand is OperandType.InlineField or OperandType.InlineMethod or OperandType.InlineTok or OperandType.InlineType)
            {
                MemberInfo member = method.Module.ResolveMember(BitConverter.ToInt32(code, at), ofType, ofMethod);
                yield return member as Type ?? member.DeclaringType;
                if (member is MethodInfo { IsGenericMethod: true } called)
                    foreach (Type argument in called.GetGenericArguments()) yield return argument;
            }
            at += operand switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(code, at),
                _ => 4,
            };
        }
    }
}
