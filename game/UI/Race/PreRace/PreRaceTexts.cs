/*
 * Writes the mode, description and opponent lines of the pre-race screen from whichever context is
 * active. ForComingRun picks the source and the helpers below word it, with localized text and an
 * English fallback for most lines. Nothing is stored, so the texts must be asked for again when a
 * context changes. An empty opponent line makes the screen hide its box.
 */
using Vantor.Online;
using Vantor.Story;
using Vantor.UI.Online;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.Race;

/// <summary>The three lines that announce a run. The opponent's is empty when there is nobody and nothing to beat.</summary>
public readonly record struct PreRaceTexts(string Mode, string Description, string Opponent)
{
    /// <summary>
    /// Records and versus are asked before the story config, so they win if one is active too. With
    /// no context at all, the selected game mode gives the first two lines and the opponent stays
    /// empty.
    /// </summary>
    public static PreRaceTexts ForComingRun()
    {
        if (RecordsRaceContext.Active) return ForRecords(RecordsRaceContext.TargetRow, SelectionState.SelectedGameMode == GameMode.Drift);
        if (VersusContext.IsActive) return ForVersus();
        if (StoryRaceContext.Active is { } config) return new(ModeOf(config), ModeDescription(config), OpponentOf(config));
        return new($"{SelectionState.SelectedGameMode}".ToUpperInvariant(), ModeDescription(SelectionState.SelectedGameMode), "");
    }

    /// <summary>
    /// A chase can have several opponents and so has no single rival. Otherwise the first entry is
    /// the rival, and a missing config or an empty list gives null.
    /// </summary>
    public static RaceOpponent? RivalOf(RaceConfig? config) => config is { IsChase: false, Opponents: [var first, ..] } ? first : null;

    static PreRaceTexts ForRecords(LeaderboardRow? target, bool drift)
    {
        string mode = drift ? Get("ui.prerace.mode_drift", "DRIFT") : Get("ui.prerace.mode_timed", "TIMED");
        string modeLine = Format("ui.prerace.records_mode", "RECORDS / {mode}", new { mode });
        // Without a target row the last line says so rather than staying empty, so its box remains
        // visible.
        if (target == null)
        {
            string task = drift
                ? Get("ui.prerace.drift_no_ghost", "Set a score on this pass. No leaderboard ghost is selected.")
                : Get("ui.prerace.time_no_ghost", "Set a time on this pass. No leaderboard ghost is selected.");
            return new(modeLine, task, Get("ui.prerace.no_ghost_selected", "NO GHOST SELECTED"));
        }

        string result = RecordsRaceContext.FormatResult(target, drift), rank = LocaleFormatting.Integer(target.rank);
        // A blank name gets the fallback word. Other names come from players and go through
        // UserTextFont before they are shown.
        string player = string.IsNullOrWhiteSpace(target.username) ? Get("ui.prerace.player_fallback", "PLAYER") : UserTextFont.Prepare(target.username);
        // A row can be the target without having a ghost, so the line states which of the two it
        // is.
        string ghost = RecordsRaceContext.HasGhost(target)
            ? Get("ui.prerace.ghost_ready", "GHOST READY")
            : Get("ui.prerace.no_ghost", "NO GHOST");
        return new(
            modeLine,
            Format("ui.prerace.beat_target", "Beat {result}. The selected leaderboard ghost will be loaded when the race starts.",
                new { result }),
            Format("ui.prerace.to_beat", "TO BEAT  #{rank}  {player}  /  {result}  /  {ghost}", new { rank, player, result, ghost }));
    }

    static PreRaceTexts ForVersus() => new(
        CustomMode(CustomRaceSetup.LocalVersusName),
        Get("ui.prerace.desc_versus", "Take turns on the same pass. Fastest time wins."),
        Format("ui.prerace.versus_cars", "P1  {car1}  VS  P2  {car2}",
            new { car1 = CarName(VersusContext.Player1Car), car2 = CarName(VersusContext.Player2Car) }));

    /// <summary>
    /// Gives "CUSTOM / SPRINT" for the name "SPRINT".
    /// </summary>
    static string CustomMode(string name) => Format("ui.prerace.custom_mode", "CUSTOM / {name}", new { name });

    static string CarName(CarDefinition? car) => car?.DisplayName ?? Get("ui.prerace.car_fallback", "CAR");

    /// <summary>
    /// A custom race prefers its title to its mode, because several custom modes share one story
    /// mode. An endless drive has the mode TimeTrial but the title "ENDLESS DRIVE", and so reads
    /// "CUSTOM / ENDLESS DRIVE". A mission shows its title alone, and other races show the name of
    /// their mode.
    /// </summary>
    static string ModeOf(RaceConfig config)
    {
        string? title = string.IsNullOrEmpty(config.Title) ? null : config.Title.ToUpperInvariant();
        if (config.IsCustomRace) return CustomMode(title ?? CustomRaceSetup.ModeName(config.Mode));
        return config.IsMissionRace && title != null ? title : CareerChallenges.ModeDisplayName(config.Mode);
    }

    static string OpponentOf(RaceConfig config)
    {
        if (RivalOf(config) is not { } opponent)
        {
            // With no rival, only a mission with a time limit above zero has something to beat.
            if (config is not { IsMissionRace: true, TargetTime: > 0f }) return "";
            return Format("ui.prerace.time_limit", "TIME LIMIT  {time}", new { time = CareerChallenges.FormatTime(config.TargetTime) });
        }
        // Returns before the name and the car are read, so an unknown rival gives neither away.
        if (opponent.UnknownFace != null) return Get("ui.prerace.vs_unknown", "VS UNKNOWN");

        // A name set on the race entry wins over the driver's own. The fallback word is used when
        // the entry has no name and there is no driver.
        string? rival = string.IsNullOrEmpty(opponent.DisplayName) ? opponent.Driver?.DisplayName : opponent.DisplayName;
        rival ??= Get("ui.prerace.rival_fallback", "RIVAL");
        return Format("ui.prerace.vs_rival", "VS  {rival}  /  {car}", new { rival, car = CarName(opponent.Car) });
    }

    /// <summary>
    /// The first matching arm wins, so special cases stand above general ones. A tutorial delivery
    /// also matches the plain tutorial arm and must come before it. Endless and chase races from
    /// the custom menu carry the mode TimeTrial, and below the last arm they would be described as
    /// one.
    /// </summary>
    static string ModeDescription(RaceConfig config) => config switch
    {
        { IsDrivingTutorial: true, IsMissionRace: true } => Get("ui.prerace.desc_tutorial_delivery",
            "Take the customer's car home. There's no clock. There is a baker."),
        { IsDrivingTutorial: true } => Get("ui.prerace.desc_tutorial_run", "A run down the pass. Nobody's timing you. Just feel the road."),
        { IsDailyRace: true } => Get("ui.prerace.desc_daily", "Race as often as you like today. Only your best time counts."),
        { IsEndless: true } => Get("ui.prerace.desc_endless", "Drive freely with no finish line or time limit."),
        { IsChase: true } => Get("ui.prerace.desc_chase", "Catch each rival before they escape."),
        _ => RaceModeInfo.Description(config.Mode),
    };

    /// <summary>
    /// Used only when no context is active. A mode without an arm gets an empty description.
    /// </summary>
    static string ModeDescription(GameMode mode) => mode switch
    {
        GameMode.Timed => Get("ui.prerace.desc_timed", "Race against the clock and set your fastest time."),
        GameMode.Drift => Get("ui.prerace.desc_drift", "Link clean drifts and score through the full pass."),
        GameMode.Career => Get("ui.prerace.desc_career", "Take on rivals, earn rewards and climb the ranks."),
        _ => "",
    };
}
