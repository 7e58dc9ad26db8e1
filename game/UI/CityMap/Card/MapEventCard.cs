/*
 * Builds the card for a map event, an opening race or the garage, each through its own Show
 * method. All start with Begin, which clears the last card and sets the style; the two race paths
 * then call ApplyCardArt before choosing the picture, since its cut and light depend on the car.
 * Next come the chips, and either the rival's figures or an objective text. Fade runs apart from
 * this and dims whatever the card holds.
 */
using Vantor.App;
using Vantor.CityMap;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.CityMap;

/// <summary>The sheet that tells what a pin is: where and when it is driven, against whom, and for what.</summary>
public sealed partial class MapEventCard : Component
{
    const float StoryKeylineOutset = 19f, SideKeylineOutset = 13f;
    /// <summary>
    /// Counted in characters of the longest line; beyond it the text is a sentence and gets the
    /// smaller font.
    /// </summary>
    const int LongestObjective = 24;
    const float ObjectiveFontSize = 54f, SentenceFontSize = 40f;

    [Authored] MapMarkerGraphic cardKeyline, cardWhiteRim, cardFamilyRim, cardClip, cardShade;
    [Authored] RawImage cardTrackRender, garageBackdrop;
    [Authored] ArcadeText trackText;
    [Authored] Text racePerformanceText;
    [Authored] MapChip cardModeTag, cardBadge;
    [Authored] MapChip[] chips = [];
    [Authored] Image opponentPortrait, emblem;
    [Authored] MapCarPicture cardSubjectCar, cardGhostCar;
    [Authored] Node cardQuestMark, garageArtworkRoot;
    [Authored] Sprite defaultTrackRender, garageRender;
    [Authored] OpacityGroup content;

    /// <summary>
    /// Set by Begin and read by ApplyCardArt and Compare, so Begin has to come first.
    /// </summary>
    public CardStyle Style { get; private set; }

    /// <summary>At 0 it says nothing, and its picture and its frame are dark: then another event may take its place.</summary>
    public void Fade(float shown)
    {
        content.Alpha = shown;
        Color light = Color.Lerp(Darkness, Color.White, shown);
        cardWhiteRim.Tint = cardFamilyRim.Tint = garageBackdrop.Tint = light;
        // A picture still being read stays dark however far the card has faded in. Once it has
        // arrived, the next call lights it.
        cardTrackRender.Tint = pictureRead ? light : Darkness;
    }

    public void ShowEvent(int pin, MapEventDefinition definition, RaceConfig? config, float routeMetres)
    {
        bool side = SideWork.IsSide(definition);
        Begin(MapLook.FamilyOf(pin), !side, MapTexts.Title(definition));
        ApplyCardArt(pin, config);
        cardModeTag.Show(MapTexts.WithDistance(MapTexts.Mode(definition, config), routeMetres));
        // Without a race there are no conditions to announce, so only the picture is set, for the
        // story's present hour.
        if (config != null) ShowConditions(config.Track, config.ConditionsFor(config.Track));
        else ShowPicture(ContentRegistry.GetTrackById(definition.MapTrackId), StoryHour.Conditions);
        // After Begin, which gives the chips the family's rim; this replaces it where side work
        // differs.
        if (side) ShowSideWork(definition.Id);

        string? blocked = MapCareerEvents.BlockReason(definition);
        bool hasRival = config != null && ShowRivalOf(config, withSkill: side);
        // What blocks the event matters more than the rival: ShowObjective closes a comparison
        // that was just opened.
        if (!string.IsNullOrEmpty(blocked)) ShowObjective(blocked);
        else if (!hasRival) ShowObjective(definition.NoRace && definition.Id != MapCareerEvents.Stage1CompleteId
            ? MapTexts.WhoWaits(MapLook.CharacterOf(pin))
            : MapTexts.Objective(definition, config));

        // Only a gate that is not yet met counts. It then speaks for itself: the star on offer and
        // the plain lock both stay hidden beside it.
        bool starGate = StarGates.StarsNeeded(definition.Id) >= 1 && !MapCareerEvents.StarsMet(definition);
        selectionStarChip.ShowIf(MapPins.OffersStar(definition) && !starGate, MapTexts.OneStar);
        selectionLockedStarChip.ShowIf(starGate, MapTexts.StarGateText(CareerStars.Total, MapPins.StarsRequired(pin)));
        cardLockChip.Node.Active = !string.IsNullOrEmpty(blocked) && !starGate;
        // Practice and events without a race promise no silver, and a blocked one shows none
        // either.
        bool paid = config != null && !definition.NoRace && definition.Kind != MapEventKind.Practice;
        if (paid && string.IsNullOrEmpty(blocked)) ShowPay(definition.Id, config!);
        // Last, when every chip that takes up room is in place.
        FitFooterChips();
    }

    public void ShowOpeningRace(int pin, float routeMetres)
    {
        bool first = pin == MapPins.FirstRun;
        StoryMissionDefinition? mission = MapPins.OpeningMission(pin);
        string preview = first ? MapTexts.FirstRunPreview : MapTexts.VurovPreview;
        // The first run takes its title from the first line of its preview text; the other pin
        // takes the mission's name, or none without a mission.
        Begin(MapLook.FamilyOf(pin), story: true, first ? preview.Split('\n')[0] : mission?.DisplayName ?? "");
        ApplyCardArt(pin, null);
        cardModeTag.Show(MapTexts.WithDistance(MapTexts.ModeIn(preview), routeMetres));
        selectionStarChip.ShowIf(first, MapTexts.OneStar);
        selectionLockedStarChip.ShowIf(MapPins.IsLocked(pin), MapTexts.StarGateText(CareerStars.Total, MapPins.StarsRequired(pin)));
        // Open but not yet ready for: the first run never asks for preparation.
        bool unprepared = !first && PrologueProgress.VurovUnlocked && !PrologueProgress.VurovReady;
        promptChip.ShowIf(unprepared, LocalizationService.Get(LocKey.UiMapPreparationRequired, "PREPARATION REQUIRED"));
        // Without a race stage the card keeps its title, tags and default picture, and has neither
        // pay nor objective.
        if (mission?.PrimaryRaceStage is not { } stage)
        {
            ShowPicture(null, default);
            return;
        }
        // The reward is held back while the pin is locked.
        if (!MapPins.IsLocked(pin)) ShowSilver(mission.CashReward);

        ShowConditions(stage.Track, TrackConditions.Resolve(stage.Track, stage.TimeOfDay, stage.Weather));
        // The figures take the place of the text. Only without a rival is there an objective: the
        // time to beat, or a solo run with the mission's own words.
        if (ShowRivalOf(mission, stage)) return;
        ShowObjective(stage.TargetTime > 0f
            ? $"{MapTexts.TimeTarget}\n{MapTexts.Clock(stage.TargetTime)}"
            : $"{LocalizationService.Get("ui.map.solo_run", "SOLO RUN")}\n{mission.Objective}");
    }

    public void ShowGarage(bool unlocked)
    {
        Begin(MapPinFamily.Place, story: false, MapTexts.Garage);
        // ApplyCardArt is not called here, so the last event's cars must be put away by hand.
        cardSubjectCar.Show(null);
        cardGhostCar.Show(null);
        // Makes the next event set its picture again even if it is the same one, and turns away
        // art still being read for the last card.
        pictured = null;
        cardTrackRender.Enabled = false;
        cardLockChip.Node.Active = !unlocked;
        // The first that applies wins: locked, then new paint, then shut by the story, then open.
        ShowObjective(!unlocked ? LocalizationService.Get("ui.map.garage_locked", "FINISH THE FIRST RUN TO UNLOCK")
            : EarlyCareerReceipts.PaintTourPending ? LocalizationService.Get(LocKey.UiMapGarageNewPaint, "NEW AT THE GARAGE: PAINT")
            : !MenuNavigator.StoryOpensGarage ? MapTexts.GarageShut
            : LocalizationService.Get(LocKey.UiMapGarageOpen, "YOUR GARAGE IS OPEN. LOOK AFTER YOUR CAR HERE."));
    }

    /// <summary>An empty card in a family's style.</summary>
    void Begin(MapPinFamily family, bool story, string title)
    {
        Style = MapLook.StyleOf(family);
        cardKeyline.Corners = cardWhiteRim.Corners = cardFamilyRim.Corners = cardClip.Corners = Style.corners;
        cardKeyline.Outset = story ? StoryKeylineOutset : SideKeylineOutset;
        // The white rim and the quest mark set story events apart from side work and the garage.
        cardWhiteRim.Node.Active = cardQuestMark.Active = story;
        cardFamilyRim.Color = cardModeTag.Fill = cardBadge.Rim = timeChip.Rim = weatherChip.Rim = Style.rim;
        (cardShade.Color, cardShade.RimColor) = (Style.dark, Style.light);
        garageArtworkRoot.Active = family == MapPinFamily.Place;
        // The garage has artwork in place of a footer. This must be settled before ShowObjective
        // below, which leads to ShowComparison and its test of the footer.
        footer.Node.Active = !garageArtworkRoot.Active;
        garageBackdrop.ShowSprite(family == MapPinFamily.Place ? garageRender : null);
        trackText.Text = title.ToUpperInvariant();
        // Everything starts hidden, so the Show methods need only switch on what applies.
        foreach (MapChip chip in chips) chip.Hide();
        opponentPortrait.Enabled = emblem.Enabled = false;
        ShowObjective(null);
        ShowSkillSegments(null);
    }

    void ApplyCardArt(int pin, RaceConfig? config)
    {
        MapPinFamily family = MapLook.FamilyOf(pin);
        var (badgeIcon, badgeText) = MapLook.BadgeFor(pin);
        cardBadge.Show(badgeIcon, badgeText);
        var car = MapCarPicture.For(family, config);
        cardSubjectCar.Show(car);
        // Only the time family has a ghost, and it is the same car as the subject.
        cardGhostCar.Show(family == MapPinFamily.Time ? car : null);
        // A face comes first where the family shows one. Otherwise the employer appears, but only
        // when no car fills the space.
        opponentPortrait.ShowSprite(MapLook.ShowsFace(family) ? MapLook.PortraitOf(pin) : car == null ? MapLook.EmployerOf(pin) : null);
        // The last resort, when there is neither car nor portrait; it reads what the line above
        // has just set.
        emblem.ShowSprite(car == null && !opponentPortrait.Enabled ? Style.emblem : null);
    }

    /// <summary>It takes the place of the two cars' figures.</summary>
    void ShowObjective(string? text)
    {
        (racePerformanceText.Node.Active, racePerformanceText.Value) = (text != null, MenuStyle.Captioned(text) ?? "");
        // The longest single line decides, not the whole text. "FINISH THE FIRST RUN TO UNLOCK"
        // has 30 characters and gets 40, while "SOLO RUN" alone would get 54. A null text compares
        // as false and keeps the large size.
        racePerformanceText.FontSize = text?.Split('\n').Max(static line => line.Length) > LongestObjective ? SentenceFontSize : ObjectiveFontSize;
        ShowComparison(false);
    }
}
