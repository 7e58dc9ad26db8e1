/*
 * Holds the driver levels at which finishes, colours, lights, mufflers and fabricated parts open,
 * and works out the level that applies to the player now. A lookup reads the authored level from
 * its table, then hands it with a kind key and an id to Unless, which lowers it to Unlocked when
 * the save records a lift. An id without an entry counts as Unlocked, so content added without a
 * level is open from the start. The Authored methods leave lifts out.
 */
using System.Globalization;
using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Economy;

public static partial class ContentLocks
{
    /// <summary>
    /// Shared by the grey columns, bar their starter cells. HueColumnLevels uses 3 to 23 once each
    /// and leaves out this 8.
    /// </summary>
    public const int GreyColumnsLevel = 8;

    /// <summary>
    /// Keys match by exact case. A finish renamed elsewhere but not here would open at level 1.
    /// </summary>
    static readonly Dictionary<string, int> PaintFinishLevels = new()
    {
        ["pearl"] = 1, ["gloss"] = 1, ["plastic"] = 3, ["satin"] = 4, ["metallic"] = 6, ["matte"] = 9,
        ["candy"] = 12, ["brushed"] = 14, ["colorshift"] = 16, ["carbon"] = 18, ["chrome"] = 20, ["forged"] = 22,
    };

    /// <summary>
    /// Chrome is 19 here and 20 as paint. The kind key keeps the lifts apart: stickerfinish:chrome
    /// does not lift paintfinish:chrome.
    /// </summary>
    static readonly Dictionary<string, int> StickerFinishLevels = new() { ["vinyl"] = 1, ["engraved"] = 11, ["chrome"] = 19 };

    static readonly Dictionary<GaugeClusterTheme, int> GaugeThemeLevels = new()
    {
        [GaugeClusterTheme.Stock] = 1,
        [GaugeClusterTheme.IceBlue] = 1,
        [GaugeClusterTheme.TokyoAmber] = 6,
        [GaugeClusterTheme.JdmRed] = 10,
        [GaugeClusterTheme.NeonMint] = 15,
        [GaugeClusterTheme.VfdGreen] = 21,
        [GaugeClusterTheme.Custom] = 28,
    };

    static readonly Dictionary<string, int> UnderglowLevels =
        new() { ["off"] = 1, ["street"] = 1, ["show"] = 8, ["pulse"] = 16, ["breathe"] = 23 };

    static readonly Dictionary<string, int> FabricationPartLevels = new()
    {
        ["101"] = 1, ["106"] = 1, ["111"] = 1, ["112"] = 1, ["107"] = 4, ["105"] = 6,
        ["102"] = 8, ["108"] = 10, ["104"] = 12, ["109"] = 14, ["110"] = 17, ["103"] = 20,
    };

    static readonly Dictionary<string, int> LightWeaveLevels =
        new() { ["chevron"] = 5, ["spark"] = 10, ["heartbeat"] = 15, ["traveling-heart"] = 22 };

    static readonly Dictionary<MufflerVariant, int> MufflerLevels = new()
    {
        [MufflerVariant.Stock] = 1,
        [MufflerVariant.SportCatBack] = 5,
        [MufflerVariant.RaceExhaust] = 13,
        [MufflerVariant.StraightPipe] = 25,
    };

    static readonly Dictionary<ExhaustFinish, int> ExhaustFinishLevels =
        new() { [ExhaustFinish.Plain] = 1, [ExhaustFinish.Burnt] = 7, [ExhaustFinish.Titanium] = 19 };

    // By hue, from red round to pink. The basic hues are red, orange, yellow, green and azure.
    static readonly int[] HueColumnLevels = [3, 9, 4, 11, 15, 5, 21, 13, 6, 17, 14, 18, 12, 7, 10, 19, 22, 16, 20, 23];
    /// <summary>
    /// Indexes into HueColumnLevels, not grid columns. They point at levels 3, 4, 5, 6 and 7, which
    /// the shades of these hues outside the starter set need.
    /// </summary>
    static readonly int[] BasicHues = [0, 2, 5, 8, 13];

    /// <summary>
    /// The ladders are read-only views of the tables themselves, not copies, and a lift does not
    /// show in them.
    /// </summary>
    public static IReadOnlyDictionary<string, int> PaintFinishLadder => PaintFinishLevels;
    public static IReadOnlyDictionary<string, int> StickerFinishLadder => StickerFinishLevels;
    public static IReadOnlyDictionary<GaugeClusterTheme, int> GaugeThemeLadder => GaugeThemeLevels;
    public static IReadOnlyDictionary<string, int> UnderglowLadder => UnderglowLevels;
    public static IReadOnlyDictionary<string, int> FabricationPartLadder => FabricationPartLevels;
    public static IReadOnlyDictionary<string, int> LightWeaveLadder => LightWeaveLevels;
    public static IReadOnlyDictionary<MufflerVariant, int> MufflerLadder => MufflerLevels;
    public static IReadOnlyDictionary<ExhaustFinish, int> ExhaustFinishLadder => ExhaustFinishLevels;
    public static IReadOnlyList<int> HueColumnLadder => HueColumnLevels;

    public static int AuthoredPaintFinish(string presetId) => LevelIn(PaintFinishLevels, presetId);

    public static int AuthoredStickerFinish(string finishId) => LevelIn(StickerFinishLevels, finishId);

    public static int AuthoredGaugeTheme(GaugeClusterTheme theme) => GaugeThemeLevels.GetValueOrDefault(theme, Unlocked);

    public static int AuthoredUnderglow(string presetId) => LevelIn(UnderglowLevels, presetId);

    public static int AuthoredPaintColor(string colorId)
    {
        // The starter check has to come before the column's level, or vivid red would need level
        // 3. An id that is no cell is open.
        if (!PaintColorCatalog.TryParseCell(colorId, out int column, out _) || IsStarterPaintColor(colorId)) return Unlocked;
        // Hue 0 is the first column after the greys, at level 3, and hue 1 the next, at level 9. A
        // negative hue is a grey column; one past the table is open.
        int hue = column - PaintColorCatalog.GreyColumns;
        return hue < 0 ? GreyColumnsLevel : hue < HueColumnLevels.Length ? HueColumnLevels[hue] : Unlocked;
    }

    /// <summary>
    /// Columns 0 and 1 are matched by number, not through GreyColumns, so a change to that constant
    /// has to be checked against these cases.
    /// </summary>
    public static bool IsStarterPaintColor(string colorId) =>
        PaintColorCatalog.TryParseCell(colorId, out int column, out int row) && column switch
        {
            0 => row == 0,
            1 => row is 0 or PaintColorCatalog.GridRows - 1,
            _ => row == PaintColorCatalog.VividRow && BasicHues.Contains(column - PaintColorCatalog.GreyColumns),
        };

    public static int RequiredLevelForPaintColor(string colorId) => Unless(PaintColorKey, colorId, AuthoredPaintColor(colorId));

    public static int RequiredLevelForPaintFinish(string presetId) => Unless(PaintFinishKey, presetId, AuthoredPaintFinish(presetId));

    public static int RequiredLevelForStickerFinish(string finishId) => Unless(StickerFinishKey, finishId, AuthoredStickerFinish(finishId));

    /// <summary>
    /// Lifts are stored under the enum's name, which is also the definitionId of a gauge face. A
    /// value without a name matches no lift and has no level, so it comes out as Unlocked.
    /// </summary>
    public static int RequiredLevelForGaugeTheme(GaugeClusterTheme theme) =>
        Unless(GaugeThemeKey, Enum.GetName(theme), AuthoredGaugeTheme(theme));

    public static int RequiredLevelForUnderglowPreset(string presetId) => Unless(UnderglowKey, presetId, AuthoredUnderglow(presetId));

    public static int RequiredLevelForLightWeave(string animationId) =>
        Unless(LightWeaveKey, animationId, LevelIn(LightWeaveLevels, animationId));

    public static int RequiredLevelForMuffler(MufflerVariant variant) =>
        Unless(MufflerKey, Enum.GetName(variant), MufflerLevels.GetValueOrDefault(variant, Unlocked));

    public static int RequiredLevelForExhaustFinish(ExhaustFinish finish) =>
        Unless(ExhaustFinishKey, Enum.GetName(finish), ExhaustFinishLevels.GetValueOrDefault(finish, Unlocked));

    /// <summary>A part that the player shaped is never locked.</summary>
    public static int RequiredLevelForFabricationPart(ushort numericId, bool authored)
    {
        if (!authored) return Unlocked;
        // The digits must match both the table's key and the saved lift, such as fabrication:102,
        // whatever the player's culture.
        string id = numericId.ToString(CultureInfo.InvariantCulture);
        return Unless(FabricationPartKey, id, LevelIn(FabricationPartLevels, id));
    }

    static int LevelIn(Dictionary<string, int> ladder, string id) => ladder.GetValueOrDefault(id ?? "", Unlocked);
}
