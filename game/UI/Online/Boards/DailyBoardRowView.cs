/*
 * Fills one row of widgets in two ways: Bind formats a daily race row on the spot, while BindEntry
 * hands over a prepared Entry. Both pick a look, then write rank, photo, name and level through
 * the same helpers. Views are reused, so each bind must also switch off what the last one may have
 * left on. Emblems have to be settled before ShowName, which takes its width from them, and the
 * species and division lines before ShowLevel, which places the name by them.
 */
using Vantor.Online;
using Vantor.Rendering;
using Vantor.UI.Widgets;

namespace Vantor.UI.Online;

/// <summary>One place on a board: the leader's in gold, the player's own in cyan. The daily race and the records share it.</summary>
public sealed partial class DailyBoardRowView : Component
{
    [Authored] Look leaderLook = new(), normalLook = new(), meLook = new();
    /// <summary>
    /// Its length decides how many places count as the podium.
    /// </summary>
    [Authored] Color[] podiumRankColors = [];
    [Authored] Color otherRankColor = Color.White;
    [Authored] float podiumRankSize = 56f, otherRankSize = 40f, minRankSize = 22f;
    [Authored] Graphic plate, fill, timeFill;
    [Authored] RawImage carImage;
    [Authored] Rect carCrop = new(0.08f, 0.3043f, 0.84f, 0.3915f);
    [Authored] Text rankLabel, carName, nameLabel, levelLabel, timeLabel;
    [Authored] Image rankBadge, nameBadge;
    [Authored] Y2KHologramGraphic rankHologram;
    [Authored] Text speciesLabel, divisionLabel;
    [Authored(Optional = true)] RankBadgeCatalog rankBadges;
    [Authored(Optional = true)] Node toBeat;
    [Authored] float nameDrop = 20f, loneNameDrop = 44f, divisionLift = 8f, nameWidth = 384f, nameWidthBesideEmblem = 274f;

    /// <summary>
    /// Made at first use through Photo. OnDisable asks the field instead, so a row that never
    /// showed a car makes nothing just to release it.
    /// </summary>
    RowCarPhoto photo;

    /// <summary>The colours of one kind of row.</summary>
    public sealed class Look
    {
        public Color rim = Color.White, fill = Color.White, timeFill = Color.Black, time = Color.White, name = Color.White;
    }

    public Button Button => field ??= Node.Get<Button>()!;

    RowCarPhoto Photo => photo ??= new RowCarPhoto(carImage, carCrop);

    static string You => LocalizationService.Get(LocKey.UiDailyBoardYou, "YOU");

    public void Bind(DailyBoardRow row)
    {
        ApplyLook(LookOf(row.is_me, row.rank));
        BindRankNumber(row.rank, row.rank < 1 ? "-" : $"{row.rank}");
        CarDefinition? car = ContentRegistry.GetCarById(row.car_id);
        Photo.ShowPhoto(RowCarPhoto.RequestFor(row.car_snapshot, car, row.is_me));
        carName.Value = car?.DisplayName.ToUpperInvariant() ?? "";
        // Daily rows carry no name badge; one left on would narrow the name.
        nameBadge.Node.Active = false;
        BindRank(row.rated, row.elo);
        ShowName(row.is_me ? You : DriverNameText.Of(row.username.OrIfEmpty("DRIVER")));
        ShowLevel(LevelText(row.level));
        timeLabel.Value = DailyRaceEntryFlow.FormatTime(row.time_ms);
    }

    /// <param name="hurried">Takes no new picture of the car; <see cref="ShowPhoto"/> does, when there is time.</param>
    public void BindEntry(Entry entry, bool hurried = false)
    {
        Look look = LookOf(entry.IsMe, entry.Rank);
        ApplyLook(look);
        BindRankNumber(entry.Rank, entry.RankText);
        // RecordsBoardList binds this way during fast scrolling and calls ShowPhoto for the bound
        // rows once it calms.
        if (hurried) Photo.ShowTaken(entry.Photo);
        else ShowPhoto(entry);
        carName.Value = entry.CarName;
        // Must follow ApplyLook, which has just written the look's own name colour.
        nameLabel.Color = entry.NameColor ?? look.name;
        timeLabel.Value = entry.Value;
        rankBadge.Node.Active = false;
        // Off before ShowLevel, so that a row without a level counts as having no line below its
        // name.
        speciesLabel.Node.Active = divisionLabel.Node.Active = false;
        ShowLevel(entry.LevelText);
        nameBadge.Sprite = entry.Badge?.RowSprite;
        nameBadge.Node.Active = nameBadge.Sprite != null;
        ShowName(entry.Name);
    }

    public void ShowPhoto(Entry entry) => Photo.ShowPhoto(entry.Photo);

    public void SetToBeat(bool shown) => toBeat?.Active = shown;

    protected override void OnDisable() => photo?.Release();

    /// <summary>
    /// Null below level 1, which makes ShowLevel hide the label.
    /// </summary>
    static string? LevelText(int level) =>
        level < 1 ? null : $"<color=#B8CCDB>{LocalizationService.Get(LocKey.UiDailyBoardLevel, "LV")}</color> {level}";

    /// <summary>
    /// The player's own look wins over the leader's, so a player in first place is cyan, not gold.
    /// </summary>
    Look LookOf(bool mine, long rank) => mine ? meLook : rank == 1 ? leaderLook : normalLook;

    void ApplyLook(Look look)
    {
        (plate.Color, fill.Color, timeFill.Color) = (look.rim, look.fill, look.timeFill);
        (timeLabel.Color, nameLabel.Color) = (look.time, look.name);
    }

    void BindRankNumber(long rank, string text)
    {
        // Both bounds guard the index below: with three colours, rank 3 reads index 2, while ranks
        // 0 and 4 take the other colour.
        bool podium = rank >= 1 && rank <= podiumRankColors.Length;
        rankLabel.Value = text;
        rankLabel.Color = podium ? podiumRankColors[rank - 1] : otherRankColor;
        rankLabel.FontSize = podium ? podiumRankSize : otherRankSize;
        // Keeps the smallest size from exceeding the size just set.
        rankLabel.MinimumSize = Math.Min(minRankSize, rankLabel.FontSize);
    }

    void ShowName(string prepared)
    {
        // Set before the text, because DriverNameText.Show measures against this width to decide
        // whether the digits are dropped.
        nameLabel.Rect.Width = rankBadge.Node.Active || nameBadge.Node.Active ? nameWidthBesideEmblem : nameWidth;
        DriverNameText.Show(nameLabel, prepared);
    }

    // Without a line below it, the name stands in the middle of the row. A rated driver's division is a third line.
    void ShowLevel(string? text)
    {
        levelLabel.Node.Active = text != null;
        bool alone = text == null && !speciesLabel.Node.Active;
        float lift = divisionLabel.Node.Active ? divisionLift : 0f;
        // With the defaults the name sits at -44 alone, at -20 above one line, and at 8 - 20 = -12
        // when a division is shown too.
        nameLabel.Rect.Position = nameLabel.Rect.Position.WithY(alone ? -loneNameDrop : lift - nameDrop);
        if (text != null) levelLabel.Value = text;
    }

    void BindRank(bool rated, int elo)
    {
        RankedLadder.Tier tier = RankedLadder.ForElo(elo);
        if (rated) RankArt.Show(rankBadge, rankHologram, rankBadges, tier);
        rankBadge.Node.Active = rated && rankBadges != null;
        (speciesLabel.Node.Active, divisionLabel.Node.Active, divisionLabel.Value) = (true, rated, tier.Division.ToUpperInvariant());
        // An unrated driver still gets this line, so the name is never placed as standing alone
        // here.
        speciesLabel.Value = rated ? tier.Species.ToUpperInvariant() : LocalizationService.Get(LocKey.UiDailyBoardUnrated, "UNRATED");
    }
}
