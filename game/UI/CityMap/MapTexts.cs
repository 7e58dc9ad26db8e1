/*
 * Builds the localized texts for pins, cards and rows from event definitions, race settings and
 * plain numbers. Each text is looked up by key with an English fallback, at the moment it is asked
 * for. Side work takes its own keys by kind, while story events go by id or Kind. Methods that
 * return null have nothing to say for that case, and callers must allow for it.
 */
using Vantor.Story;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.CityMap;

/// <summary>The words on the map's cards and rows.</summary>
public static class MapTexts
{
    public const string OneStar = "+1";

    const float DistanceStep = 50f;

    /// <summary>
    /// ModeIn cuts the mode out of a text of this form, so translations must keep the line breaks
    /// and the dot: here it finds "TIME TRIAL" in the second line.
    /// </summary>
    public static string FirstRunPreview => Get(LocKey.UiPrologueFirstRunPreview, "FIRST RUN\nDAY · TIME TRIAL\nREWARD: 1 STAR");
    public static string VurovPreview => Get(LocKey.UiPrologueVurovPreview, "VUROV\nNIGHT · SPRINT\nREQUIRES 3 STARS");
    public static string Garage => Get(LocKey.UiMapGarage, "GARAGE");
    public static string GarageShut => Get(LocKey.UiMapGarageMissionBlocked, "FINISH YOUR CURRENT MISSION FIRST.");
    public static string NewPass => Get("ui.map.new_pass", "NEW PASS");
    public static string NewStage => Get("ui.map.new_stage", "NEW STAGE");
    public static string EarnStars => Get("ui.map.earn_stars", "EARN STARS");
    public static string TimeTarget => Get("ui.map.time_target", "TIME TARGET");
    public static int FittedParts => MapCareerEvents.StageOneSlotsInstalled(CarInventory.ActiveCarDefinition);

    public static string Title(MapEventDefinition definition)
    {
        if (!SideWork.IsSide(definition)) return Get("ui.map.event." + definition.Id, definition.Title);
        SideWorkKind kind = SideWork.KindOf(definition);
        // Asks for the plain title even for hot work, because the next line wraps it in the HOT
        // wording, which would otherwise come twice.
        string title = Get(SideWork.TitleKey(kind), SideWork.Title(kind, hot: false));
        return SideWork.IsHot(definition.Id) ? Format(LocKey.UiSideworkHot, "HOT {title}", new { title }) : title;
    }

    public static string Mode(MapEventDefinition definition, RaceConfig? config)
    {
        // The pattern after the && matches whatever the kind is and only names it. The key is made
        // from the enum member's name, as in "ui.sidework.mode_driftbattle", so renaming a member
        // changes the key.
        if (SideWork.IsSide(definition) && SideWork.KindOf(definition) is var kind)
            return Get("ui.sidework.mode_" + kind.ToString().ToLowerInvariant(), SideWork.ModeLabel(kind));
        // Order decides here: Sprint, Delivery and Collect keep their names even with NoRace set,
        // while a Battle with NoRace reads STORY. The ghost is asked about only for kinds not
        // named above it, and a null config ends at TIME TARGET.
        return definition.Kind switch
        {
            MapEventKind.Sprint => Get(LocKey.UiMapModeSprint, "SPRINT"),
            MapEventKind.Delivery => Get(LocKey.UiMapModeDelivery, "DELIVERY"),
            MapEventKind.Collect => Get(LocKey.UiMapModeCollect, "FLATBED JOB"),
            _ when definition.NoRace => Get("ui.map.mode_story", "STORY"),
            MapEventKind.Battle => Get("ui.map.mode_battle", "BATTLE"),
            MapEventKind.Chase => Get("ui.map.mode_chase", "CHASE"),
            MapEventKind.Drift => Get("ui.map.mode_drift", "DRIFT BATTLE"),
            MapEventKind.DriftScore => Get("ui.map.mode_drift_score", "DRIFT SCORE"),
            MapEventKind.Practice => Get("ui.map.mode_lesson", "LESSON"),
            MapEventKind.PartsRun => Get("ui.map.mode_parts_run", "KEI TRUCK JOB"),
            _ when config is { UsesGhost: true } => Get(LocKey.UiMapModeGhost, "VS YOUR GHOST"),
            _ => Get(LocKey.UiMapModeTime, "TIME TARGET"),
        };
    }

    /// <summary>What follows the dot in the second line of an opening race's preview.</summary>
    public static string ModeIn(string preview) =>
        preview.Split('\n').ElementAtOrDefault(1)?.Split('·').ElementAtOrDefault(1)?.Trim() ?? "";

    public static string WithDistance(string mode, float metres)
    {
        // Checked before rounding, so 49 metres add nothing although they would round to 50.
        if (metres < DistanceStep || mode == "") return mode;
        // 1240 metres read "1.2 KM"; 430 are 8.6 steps, rounded to 9, and read "450 M".
        return mode + " · " + (metres >= 1000f
            ? Format(LocKey.UiMapDistanceKm, "{km:0.0} KM", new { km = metres / 1000f })
            : Format(LocKey.UiMapDistanceM, "{m} M", new { m = (int)(MathF.Round(metres / DistanceStep) * DistanceStep) }));
    }

    /// <summary>What a driver without a rival has to do.</summary>
    public static string? Objective(MapEventDefinition definition, RaceConfig? config)
    {
        // Stands before the config check, because this objective counts parts and needs no race
        // settings.
        if (definition.Id == MapCareerEvents.Stage1CompleteId && !MapCareerEvents.StageOneBuilt)
            return Format(LocKey.UiMapStage1Objective, "FIT THE STAGE I PARTS\n{fitted}/5 ON THE CAR", new { fitted = FittedParts });
        bool sidePartsRun = SideWork.IsSide(definition) && SideWork.KindOf(definition) == SideWorkKind.PartsRun;
        if (config == null || sidePartsRun || definition.NoRace || definition.Kind == MapEventKind.Collect) return null;

        // A job's clock goes before the target time, and the label below follows the same choice.
        // A JobClockSeconds of 90 gives "TIME LIMIT" over "01:30.00".
        float clock = config.JobClockSeconds > 0f ? config.JobClockSeconds : config.TargetTime;
        if (clock <= 0f && !config.UsesGhost) return null;
        string text = definition.Kind == MapEventKind.Delivery || config.JobClockSeconds > 0f ? Get(LocKey.UiMapTimeLimit, "TIME LIMIT")
            : config.UsesGhost ? Get(LocKey.UiMapGhostTime, "GHOST TIME")
            : TimeTarget;
        // A ghost race may have no time yet; then the label stands without a clock.
        if (clock > 0f) text += "\n" + Clock(clock);
        if (config.GhostStartDelay <= 0f) return text;
        return text + "\n" + Format(LocKey.UiMapHeadStart, "HEAD START +{seconds}S", new { seconds = $"{config.GhostStartDelay:0.00}" });
    }

    /// <summary>For a pin where somebody only wants to talk.</summary>
    public static string? WhoWaits(CharacterDefinition? character) =>
        character == null ? null : $"{ContentLocalization.CharacterRole(character)}\n{character.DisplayName}".ToUpperInvariant();

    // Rounded first, so that no time reads 00:60.00.
    public static string Clock(float seconds)
    {
        // 59.996 seconds become 6000 hundredths, thus "01:00.00". Minutes are not carried into
        // hours: 3600 seconds read "60:00.00".
        int hundredths = Maths.RoundToInt(seconds * 100f);
        return $"{hundredths / 6000:00}:{hundredths % 6000 / 100f:00.00}";
    }

    public static string StarGateText(int stars, int required) => $"{stars:N0}/{required}";

    /// <summary>
    /// Only 1 takes the singular; 0 reads as a plural. The two forms have separate keys, so each
    /// can be translated by itself.
    /// </summary>
    public static string MoreStarsText(int count) => count == 1
        ? Format(LocKey.UiPrologueChallengeMoreStars, "{count} MORE STAR", new { count })
        : Format(LocKey.UiPrologueChallengeMoreStarsMany, "{count} MORE STARS", new { count });

    /// <summary>
    /// Whole minutes and the padded rest: 125 seconds give "2M 05S".
    /// </summary>
    public static string HotLeft(int seconds) =>
        Format(LocKey.UiSideworkHotLeft, "{minutes}M {seconds}S", new { minutes = seconds / 60, seconds = $"{seconds % 60:00}" });

    /// <summary>
    /// The first case also takes every value numbered below Steady, so the order of BotRaceArc
    /// matters. A value with no case of its own reads WILD.
    /// </summary>
    public static string StyleLabel(BotRaceArc arc) => arc switch
    {
        <= BotRaceArc.Steady => Get(LocKey.UiSideworkStyleSteady, "STEADY"),
        BotRaceArc.FastStarter => Get(LocKey.UiSideworkStyleRocket, "ROCKET"),
        BotRaceArc.LatePusher => Get(LocKey.UiSideworkStyleFinisher, "FINISHER"),
        BotRaceArc.PressureBreaker => Get(LocKey.UiSideworkStyleNervous, "NERVOUS"),
        BotRaceArc.ComebackDriver => Get(LocKey.UiSideworkStyleHunter, "HUNTER"),
        BotRaceArc.FrontRunner => Get(LocKey.UiSideworkStyleLeader, "LEADER"),
        _ => Get(LocKey.UiSideworkStyleWild, "WILD"),
    };

    /// <summary>
    /// Wins and losses count only for HeadToHead, where 3 and 1 give "3-1". The numbers are filled
    /// in after the lookup, so a translation needs {0} and {1} to show them.
    /// </summary>
    public static string? History(SideHistory history, int wins, int losses) => history switch
    {
        SideHistory.FastestHere => Get(LocKey.UiSideworkFastestHere, "FASTEST"),
        SideHistory.Visitor => Get(LocKey.UiSideworkVisitor, "VISITOR"),
        SideHistory.Rematch => Get(LocKey.UiSideworkRematch, "REMATCH"),
        SideHistory.HeadToHead => string.Format(Get(LocKey.UiSideworkHeadToHead, "{0}-{1}"), wins, losses),
        _ => null,
    };
}
