/*
 * Turns the text of a level into a LevelSource, which holds the level's data and the faults found
 * on the way. Read splits the text into statements and goes through them three times; ReadPass
 * looks up each statement's keyword in Kinds and hands its words to the method named there. Those
 * methods write to the one source that the reader holds, so later passes build on what earlier
 * ones left in it. Between the passes the road is completed and its nodes are laid.
 */
using System.Reflection;

namespace Vantor.Bakery.Levels;

/// <summary>Reads a level text (see docs/levels.md). It never gives up: every fault of the text ends up in the result.</summary>
public sealed partial class LevelReader
{
    public const string Ending = ".level";
    public const string StyleFolder = "Levels/Styles";

    /// <summary>Lines are read pass by pass, so that they may name legs and profiles from anywhere in the text.</summary>
    enum Pass { Road, Nodes, Roadside }

    /// <summary>
    /// Pass says when lines of this kind are read, Read takes the words of one such line, and
    /// Example is quoted in faults as the form to follow.
    /// </summary>
    sealed record LineKind(Pass Pass, Action<LevelReader, LineWords> Read, string Example);

    /// <summary>
    /// Keyed by the first word of a line. The reader is handed to each entry as an argument, so one
    /// static table serves all readers. A new kind of line needs an entry here, in a pass late
    /// enough for what it refers to.
    /// </summary>
    static readonly Dictionary<string, LineKind> Kinds = new()
    {
        ["level"] = new(Pass.Road, (r, w) => r.ReadLevel(w), "level \"Kestrel Pass\" loop"),
        ["style"] = new(Pass.Road, (r, w) => r.ReadStyle(w), "style road=Pass edge=Pass terrain=Pass"),
        ["set"] = new(Pass.Road, (r, w) => r.ReadSettings(w), "set rayReach=900"),
        ["anchor"] = new(Pass.Road, (r, w) => r.ReadAnchor(w), "anchor 0 410 0 heading=20"),
        ["leg"] = new(Pass.Road, (r, w) => r.ReadLeg(w), "leg bend right r=45 a=70 g=5, or: leg gate straight 140 g=2"),
        ["sector"] = new(Pass.Road, (r, w) => r.ReadSector(w), "sector every=120"),
        ["profile"] = new(Pass.Road, (r, w) => r.ReadProfile(w), "profile hill edge=wall wall=3 ground=bank"),
        ["node"] = new(Pass.Nodes, (r, w) => r.ReadNode(w), "node bend+12"),
        ["side"] = new(Pass.Roadside, (r, w) => r.ReadSide(w), "side L gate..bend hill half=4.5"),
        ["layby"] = new(Pass.Roadside, (r, w) => r.ReadLayby(w), "layby \"Lookout\" R gate+20..gate+60 depth=8"),
        ["town"] = new(Pass.Roadside, (r, w) => r.ReadTown(w), "town \"Ozuvi\" LR gate+20..gate+120 depth=12"),
        ["junction"] = new(Pass.Roadside, (r, w) => r.ReadJunction(w), "junction \"Lane\" L gate+50 width=5 legs=12,15:40"),
        ["mark"] = new(Pass.Roadside, (r, w) => r.ReadMark(w), "mark crossing LR gate+70"),
        ["tunnel"] = new(Pass.Roadside, (r, w) => r.ReadTunnel(w), "tunnel \"Saddle\" gate+10..gate+90"),
        ["bridge"] = new(Pass.Roadside, (r, w) => r.ReadBridge(w), "bridge \"Brook\" gate+20..gate+60 depth=8 piers=1 river=5"),
        ["gallery"] = new(Pass.Roadside, (r, w) => r.ReadGallery(w), "gallery \"Rise\" L gate+20..gate+110"),
        ["fence"] = new(Pass.Roadside, (r, w) => r.ReadFence(w), "fence timber L gate+10..gate+90 back=1.5"),
        ["channel"] = new(Pass.Roadside, (r, w) => r.ReadChannel(w), "channel flume L gate..gate+80 back=1"),
        ["strip"] = new(Pass.Roadside, (r, w) => r.ReadStrip(w), "strip \"Path\" footpath L via=gate+10:5,gate+30:12"),
        ["water"] = new(Pass.Roadside, (r, w) => r.ReadWater(w), "water \"Tarn\" lake R shore=gate:14,gate+90:10 width=50 below=2"),
        ["view"] = new(Pass.Roadside, (r, w) => r.ReadView(w),
            "view \"Tarn\" L gate..bend eye=gate+40 far=-10:800,20:750,60:600 near=250 below=90 height=60 water=lake"),
        ["layer"] = new(Pass.Roadside, (r, w) => r.ReadLayer(w), "layer Town top=-3 width=30"),
        ["rail"] = new(Pass.Roadside, (r, w) => r.ReadRail(w), "rail \"Valley line\" single R via=gate+10:30,gate+90:10,bend:10"),
        ["train"] = new(Pass.Roadside, (r, w) => r.ReadTrain(w),
            "train \"Valley line\" railcar from=gate+20 station=bend trigger=gate"),
        ["job"] = new(Pass.Roadside, (r, w) => r.ReadJob(w), "job inn \"The inn\" lot R gate+40 back=4"),
        ["drop"] = new(Pass.Roadside, (r, w) => r.ReadDrop(w), "drop inn \"Inn\""),
        ["house"] = new(Pass.Roadside, (r, w) => r.ReadHouse(w), "house \"Inn\" Buildings/Inn R gate+70 back=9"),
        ["sculpt"] = new(Pass.Roadside, (r, w) => r.ReadSculpt(w), "sculpt \"Knoll\" L gate+40 lateral=12 height=3 radius=10"),
        ["place"] = new(Pass.Roadside, (r, w) => r.ReadPlacement(w), "place mirror L bend+10"),
        ["forest"] = new(Pass.Roadside, (r, w) => r.ReadForest(w), "forest Cedar, and after that: forest Bamboo L gate..bend"),
        ["fog"] = new(Pass.Roadside, (r, w) => r.ReadFog(w), "fog \"Hollow\" gate..bend night clear density=1.4"),
        ["hide"] = new(Pass.Roadside, (r, w) => r.ReadCityHide(w), "hide \"Behind the ridge\" gate..bend"),
        ["track"] = new(Pass.Roadside, (r, w) => r.ReadTrack(w), "track Kestrel garage=gate+90"),
        ["stage"] = new(Pass.Roadside, (r, w) => r.ReadStage(w), "stage kestrel-s1 gate..summit"),
    };

    /// <summary>Each word of a style line: the level's field that it fills, and where such assets are kept.</summary>
    static readonly (string Key, string Field, string Folder)[] Styles =
    [
        ("road", nameof(LevelData.roadStyle), $"{StyleFolder}/Road"),
        ("ribbon", nameof(LevelData.ribbonStyle), $"{StyleFolder}/Ribbon"),
        ("edge", nameof(LevelData.edgeStyle), $"{StyleFolder}/Edge"),
        ("terrain", nameof(LevelData.terrainStyle), $"{StyleFolder}/Terrain"),
        ("face", nameof(LevelData.faceStyle), $"{StyleFolder}/Face"),
        ("structure", nameof(LevelData.structureStyle), $"{StyleFolder}/Structure"),
        ("placement", nameof(LevelData.placementStyle), $"{StyleFolder}/Placement"),
        ("frontage", nameof(LevelData.frontageStyle), $"{StyleFolder}/Frontage"),
        ("drainage", nameof(LevelData.drainage), $"{StyleFolder}/Drainage"),
        ("strip", nameof(LevelData.stripStyle), $"{StyleFolder}/Strip"),
        ("rail", nameof(LevelData.railStyle), $"{StyleFolder}/Rail"),
        ("water", nameof(LevelData.waterStyle), $"{StyleFolder}/Water"),
        ("sky", nameof(LevelData.sky), "Environment/Skies"),
        ("ambience", nameof(LevelData.ambience), "Ambience"),
    ];

    readonly LevelSource source;

    LevelReader(string key) => source = new LevelSource { Key = key };

    LevelData Data => source.Data;

    public static LevelSource Read(string key, string text)
    {
        var reader = new LevelReader(key);
        Statement[] statements = [.. Statement.Split(key + Ending, text)];
        // Unknown keywords are reported once, here; ReadPass skips them without a word, as it
        // would otherwise meet them in all three passes.
        foreach (Statement unknown in statements.Where(statement => !Kinds.ContainsKey(statement.Keyword)))
            reader.source.Fault(unknown.Line, $"no line begins with \"{unknown.Keyword}\"", LineWords.Suggest(unknown.Keyword, Kinds.Keys));
        if (!statements.Any(statement => statement.Keyword == "level"))
            reader.source.Fault(1, "the level has no name", $"begin with: {Kinds["level"].Example}");

        // The order matters. LevelSource.PlaceAt finds a place among the nodes already laid, so
        // lines that name places along the road wait for the Roadside pass. Node lines come before
        // LayNodes, so that the nodes they ask for are known when it runs. The checks and blends
        // at the end work on what all the lines have left.
        reader.ReadPass(statements, Pass.Road);
        reader.CompleteRoad();
        reader.ReadPass(statements, Pass.Nodes);
        reader.LayNodes();
        reader.ReadPass(statements, Pass.Roadside);
        reader.CheckStructures();
        reader.BlendSides();
        reader.TaperWalls();
        return reader.source;
    }

    void ReadPass(Statement[] statements, Pass pass)
    {
        foreach (Statement statement in statements)
        {
            if (!Kinds.TryGetValue(statement.Keyword, out LineKind kind) || kind.Pass != pass) continue;
            // New for each line, so Faulty speaks of this line alone, while the faults themselves
            // gather in the shared source.
            var words = new LineWords(statement, source) { Example = kind.Example };
            kind.Read(this, words);
            // Whatever the method above did not take is reported here as unknown. A reading method
            // must therefore ask for every option it allows, even after it has found a fault.
            words.Finish();
        }
    }

    void ReadLevel(LineWords words)
    {
        Data.displayName = words.Word("the level's name");
        // AsChoice gives 0 for "loop", 1 for "open" and null for a missing or wrong word, so a
        // faulty line leaves the road open.
        Data.closedLoop = words.AsChoice(words.Word("\"loop\" or \"open\""), "the road", "loop", "open") == 0;
    }

    void ReadStyle(LineWords words)
    {
        foreach (var (key, fieldName, folder) in Styles)
        {
            // A style that the line does not name keeps its present value, so several style lines
            // can add up.
            if (words.Option(key) is not { } name) continue;
            // GetField finds public fields only, so each entry of Styles must name one. The
            // field's type also decides which type of asset is loaded.
            FieldInfo field = typeof(LevelData).GetField(fieldName);
            Asset style = Assets.Load($"{folder}/{name}", field.FieldType);
            if (style == null)
                words.Fault($"there is no {key} style \"{name}\"", $"add content/{folder}/{name}.json or {Among(folder, name)}");
            // Reached after a fault too: a style that was not found leaves null in the field, so
            // readers of later lines have to allow for that.
            field.SetValue(Data, style);
        }
    }

    /// <summary>
    /// Cuts the folder and its slash off each path, so that the author sees bare names: in
    /// "Levels/Styles/Road/Pass" the folder takes 18 characters, and the name starts at index 19.
    /// Suggest then offers the nearest name or the whole list.
    /// </summary>
    static string Among(string folder, string name) =>
        LineWords.Suggest(name, Assets.PathsIn(folder).Select(path => path[(folder.Length + 1)..]));

    void ReadSettings(LineWords words)
    {
        // The three are changed in place through reflection, so they must be classes: a struct
        // would be boxed here and the value set on the copy. Should two of them share a field
        // name, the first takes the option, as Option removes what it returns.
        foreach (object settings in (object[])[Data.settings, Data.drive, Data.drive.bank])
        {
            // The field names are themselves the option names, so a new public field of a
            // primitive type can be set from the text at once, and renaming one breaks the texts
            // that use it.
            foreach (FieldInfo field in settings.GetType().GetFields().Where(field => field.FieldType.IsPrimitive))
            {
                // Steps that must be positive would otherwise sample the road without end.
                float least = field.Name is nameof(LevelSettings.maxSampleStep) or nameof(LevelSettings.maxSampleTurn) ? 0.25f : 0f;
                // An option that is absent or faulty leaves the field alone. ChangeType fits the
                // number to the field: a whole-number field gets the nearest one, with halves
                // going to the even side (2.5 becomes 2), and a bool is false for 0 and true for
                // anything else.
                if (words.AsNumber(words.Option(field.Name), field.Name, least, 10000f) is { } value)
                    field.SetValue(settings, Convert.ChangeType(value, field.FieldType));
            }
        }
    }
}
