/*
 * Fills the card shown before a race with the two sides, their cars and whatever there is to beat.
 * Populate empties the slots, sets backdrop, titles and task, and then takes the first kind of
 * race that fits. That branch ends in ShowVersus, ShowSolo or ShowPack, which set the layout and
 * fill the panels; art, ranks and targets are added around it. Since ClearSlots hides these extras
 * first, a branch has to switch on just what it needs.
 */
using Vantor.Car.Preview;
using Vantor.Multiplayer;
using Vantor.Race;
using Vantor.Rendering;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Online;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

public sealed partial class PreRaceVersusOverlay
{
    [Authored] Image playerArt, rivalArt, soloGhost;
    [Authored] Image[] rivalPack = [];
    [Authored] Vector2 firstOfTwo, secondOfTwo;
    [Authored] RivalCarView[] rivalPackViews = [RivalCarView.HeadOn, RivalCarView.Hero, RivalCarView.Mirrored];
    [Authored(Optional = true)] Y2KHologramGraphic rivalArtHologram;
    [Authored] ArcadeText rivalTime, targetValue;
    [Authored] Text targetLabel, task;
    [Authored] RankEmblem playerRank, rivalRank;

    // What a ghost's car wears in place of its paint.
    [Authored(Optional = true)] Material ghostSwipeMaterial;

    const float PairScale = 1.22f;

    /// <summary>
    /// The places the pack's slots were authored in, read before ShowPack first moves them. Reading
    /// them later could take the places of a pair for the authored ones.
    /// </summary>
    Vector2[] packPlaces;

    protected override void OnDisable() => ClearSlots();

    /// <summary>
    /// Also takes the ghost's material off the opponent's car, which ShowRecords puts on, so that
    /// the next rival doesn't wear it.
    /// </summary>
    void ClearSlots()
    {
        playerPanel.Clear();
        opponentPanel.Clear();
        soloPanel.Clear();
        playerRank.Hide();
        rivalRank.Hide();
        opponentPanel.Car.Material = null;
        foreach (Image slot in rivalPack.Append(soloGhost)) opponentPanel.ShowPhoto(slot, default, cropped: false);
        playerArt.Node.Active = rivalArt.Node.Active = rivalTime.Node.Active = targetLabel.Node.Active = targetValue.Node.Active = false;
    }

    void Populate()
    {
        ClearSlots();
        RaceConfig? config = StoryRaceContext.Active;
        TrackDefinition track = SelectionState.SelectedTrack;
        KeyArtBackdrop.Show(keyArt, track?.KeyArtFor(StoryRaceContext.ConditionsFor(track)));
        (modeTitle.Text, trackTitle.Text) = (VersusCardTexts.ModeTitle(config), VersusCardTexts.TrackTitle(track, config));
        task.Value = VersusCardTexts.Task(config);

        VersusSide player = VersusSides.Player(config);
        // The order matters, as more than one test can hold. Races set up outside the story come
        // first, and a missing config is dealt with before the branches that read it. A drift
        // rival goes ahead of the solo kinds, and races without opponents are gone before the last
        // branch takes Opponents[0].
        if (VersusContext.IsActive) ShowLocalVersus();
        else if (RankedContext.IsActive) ShowRanked(player, RankedContext.Active!);
        else if (RecordsRaceContext.Active) ShowRecords(player);
        else if (GameManager.IsTwoPlayerRace) ShowOnline(player);
        else if (config == null) ShowAgainstOwnBest(player);
        else if (VersusSides.DriftRival(config) is { } driftRival) ShowRival(player, config, driftRival);
        else if (config.IsDrivingTutorial || config.IsEndless || config.IsDailyRace) ShowSolo(player);
        else if (!config.HasOpponents) ShowAgainstTarget(player, config);
        else if (config.IsChase) ShowPack(player, config.Opponents);
        else ShowRival(player, config, config.Opponents[0]);
    }

    /// <summary>
    /// A null result hides the rival's time. Otherwise the task set by Populate is blanked, so this
    /// has to run after it.
    /// </summary>
    void ShowVersus(VersusSide player, VersusSide rival, string? rivalResult = null)
    {
        ShownLayout = Layout.Versus;
        playerPanel.Show(player, rival);
        opponentPanel.Show(rival, player);
        (rivalTime.Text, rivalTime.Node.Active) = (rivalResult!, rivalResult != null);
        // The time to beat says it all, and stands in the same place.
        if (rivalResult != null) task.Value = "";
    }

    void ShowSolo(VersusSide player)
    {
        ShownLayout = Layout.Solo;
        soloPanel.Show(player, default);
    }

    /// <summary>
    /// Two opponents get places and a scale of their own; any other number uses the authored
    /// places. Zip ends with the shorter list, so a pair moves just the first two slots. Opponents
    /// beyond the slots are left out: with three slots, five opponents show the first three. A slot
    /// without an authored view falls back to the enum's default.
    /// </summary>
    void ShowPack(VersusSide player, List<RaceOpponent> opponents)
    {
        ShownLayout = Layout.Pack;
        playerArt.Node.Active = true;
        playerPanel.Show(player, default);
        packPlaces ??= [.. rivalPack.Select(static slot => slot.Rect.Position)];
        bool pair = opponents.Count == 2;
        foreach (var (slot, place) in rivalPack.Zip(pair ? [firstOfTwo, secondOfTwo] : packPlaces))
        {
            slot.Rect.Position = place;
            slot.Node.SetFlatScale(pair ? PairScale : 1f);
        }
        opponentPanel.ShowPack(rivalPack, opponents.Take(rivalPack.Length).Select((opponent, slot) =>
            CareerRivalPhotos.Request(opponent.Driver, VersusSides.CarOf(opponent), rivalPackViews.ElementAtOrDefault(slot))));
    }

    /// <summary>
    /// While the second player is racing, that player takes the near side and the first one's time
    /// becomes the result to beat. In other phases the first player stands there and no time is
    /// passed.
    /// </summary>
    void ShowLocalVersus()
    {
        VersusSide first = VersusSides.InPlayersCar("Player 1", VersusContext.Player1Car);
        VersusSide second = VersusSides.InPlayersCar("Player 2", VersusContext.Player2Car);
        if (VersusContext.Phase != VersusPhase.Player2Racing) ShowVersus(first, second);
        else ShowVersus(second, first, VersusCardTexts.TimeIfAny(VersusContext.Player1Time));
    }

    /// <summary>
    /// The finish time comes in milliseconds, so 83450 is shown as 83.45 seconds. The player's rank
    /// appears once qualified, the rival's in either case.
    /// </summary>
    void ShowRanked(VersusSide player, RankedContext.Match match)
    {
        var rival = new VersusSide(string.IsNullOrWhiteSpace(match.opponent_name) ? "Rival" : match.opponent_name);
        ShowVersus(player, rival, VersusCardTexts.TimeIfAny(match.opponent_finish_time_ms / 1000f));
        if (RankedContext.IsQualified) playerRank.Show(RankedContext.DisplayedElo);
        rivalRank.Show(match.opponent_elo);
    }

    void ShowOnline(VersusSide player)
    {
        // Without a controller or a look the photo is a default request, and the card is still
        // shown.
        MultiplayerCarCustomization? look = MultiplayerRaceController.Instance?.OpponentLook;
        CarPreviewRequest photo = look?.ToPreview() ?? default;
        // Both race on equal performance, whatever parts stand in their garages.
        var build = CarUpgradePlan.For(photo.Car).InstalledAt(PlayerEntry.StreetTuneStage);
        ShowVersus(player, new VersusSide(OnlineRaceRecord.OpponentName.OrIfEmpty("Rival"), photo, photo.Car, build));
    }

    /// <summary>
    /// With no row to chase, the card shows the player alone, with their own best as the target if
    /// the ghost is the local one. With a row, the rival is named by place and user, such as "#12
    /// Player" when the name is blank.
    /// </summary>
    void ShowRecords(VersusSide player)
    {
        if (RecordsRaceContext.TargetRow is not { } row)
        {
            if (GhostCar.UsesLocalBest) ShowAgainstOwnBest(player);
            else ShowSolo(player);
            return;
        }
        GhostCar.TryBuildPreviewRequest(row.car_snapshot, out CarPreviewRequest photo, row.is_me);
        opponentPanel.Car.Material = ghostSwipeMaterial;
        var rival = new VersusSide($"#{row.rank} {(string.IsNullOrWhiteSpace(row.username) ? "Player" : row.username)}", Photo: photo);
        ShowVersus(player, rival, RecordsRaceContext.FormatResult(row, drift: SelectionState.SelectedGameMode == GameMode.Drift));
    }

    /// <summary>
    /// Both figures depend on the rival's picture, so the player's art doesn't stand there alone.
    /// An unknown face brings its own artwork in place of the driver's, and is the one case that
    /// can get a hologram. Without a source the hologram is switched off, so none stays on from an
    /// earlier rival.
    /// </summary>
    void ShowRival(VersusSide player, RaceConfig config, RaceOpponent opponent)
    {
        ShowVersus(player, VersusSides.Rival(config, opponent));
        Sprite? picture = opponent.UnknownFace?.Artwork ?? DriverArtwork.FullBody(opponent.Driver);
        (rivalArt.Sprite, rivalArt.Node.Active, playerArt.Node.Active) = (picture, picture != null, picture != null);
        if (rivalArtHologram == null) return;
        var source = opponent.UnknownFace == null ? null : CareerRivalPhotos.FindHologramSource(picture);
        rivalArtHologram.Enabled = source != null;
        rivalArtHologram.Palette = Y2KHologramPalette.Shadow;
        if (source != null) rivalArtHologram.SetPreparedSource(source);
    }

    void ShowAgainstOwnBest(VersusSide player)
    {
        ShowSolo(player);
        // A target of 0 sends ShowDriftTarget on to the player's best score with this car.
        if (SelectionState.SelectedGameMode == GameMode.Drift) ShowDriftTarget(0, player.Car);
        else ShowPersonalBest();
    }

    /// <summary>
    /// A race with neither a drift score nor a time above zero shows the player with no target.
    /// </summary>
    void ShowAgainstTarget(VersusSide player, RaceConfig config)
    {
        ShowSolo(player);
        if (config.IsDriftScored) ShowDriftTarget(config.TargetScore, player.Car);
        else if (config.TargetTime > 0f)
            ShowTarget(config.Mode == StoryRaceMode.Delivery ? "DELIVER BY" : "TIME LIMIT", VersusCardTexts.Time(config.TargetTime));
    }

    /// <summary>
    /// A target of 1 or more wins; below that the stored best takes its place. With no car, or a
    /// best below 1, nothing is added to the card.
    /// </summary>
    void ShowDriftTarget(int target, CarDefinition? car)
    {
        if (target >= 1) ShowTarget("TARGET SCORE", $"{target:N0}");
        else if (car != null && DriftRecords.BestScore(RecordKey.Current(), car.Id) is >= 1 and var best)
            ShowTarget("YOUR BEST", $"{best:N0}");
    }

    /// <summary>
    /// The time needs just a record under the current key. The ghost's photo is an extra, left out
    /// when no preview can be built from its recording.
    /// </summary>
    void ShowPersonalBest()
    {
        string key = RecordKey.Current();
        if (!LocalRecords.HasBestTime(key)) return;
        ShowTarget("YOUR BEST", VersusCardTexts.Time(LocalRecords.BestTime(key)));
        if (GhostCar.TryBuildPreviewRequest(GhostRecorder.ReadTimeGhost(key), out CarPreviewRequest ghost, isOwn: true))
            soloPanel.ShowPhoto(soloGhost, ghost.Mirrored(true), cropped: false);
    }

    void ShowTarget(string caption, string value)
    {
        (targetLabel.Value, targetValue.Text) = (caption, value);
        targetLabel.Node.Active = targetValue.Node.Active = true;
    }
}
