namespace Vantor.Engine;

/// <summary>Which file ending gives which kind of asset.</summary>
internal static class AssetFormats
{
    static readonly Dictionary<string, (Type Kind, Func<string, Asset> Read)> singleKind = new()
    {
        [".xml"] = (typeof(Template), TemplateReader.Read),
        [".shader"] = (typeof(Shader), ShaderReader.Read),
        [".material"] = (typeof(Material), MaterialReader.Read),
        [".png"] = (typeof(Texture), Png.Read),
        [Jpeg.Ending] = (typeof(UI.Sprite), Jpeg.Read),
        [".txt"] = (typeof(DataAsset), DataAsset.Read),
        [".bytes"] = (typeof(DataAsset), DataAsset.Read),
    };

    public static bool Knows(string file) => Path.GetExtension(file) is var ending &&
        (ending is ".json" or AssetFile.Ending || singleKind.ContainsKey(ending));

    /// <summary>Null when the file cannot be of the wanted kind.</summary>
    /// <param name="onlyIfItFits">Whether a definition is also passed over that can hardly be meant for this class.</param>
    public static Asset? Read(string file, string path, Type wanted, bool onlyIfItFits)
    {
        string ending = Path.GetExtension(file);
        if (ending == AssetFile.Ending) return AssetFile.Read(file);
        if (ending == ".json") return wanted == typeof(DataAsset) ? DataAsset.Read(file) : ReadDefinition(file, path, wanted, onlyIfItFits);
        (Type kind, Func<string, Asset> read) = singleKind[ending];
        return wanted.IsAssignableFrom(kind) ? read(file) : null;
    }

    /// <summary>Whether a definition can be meant for this class. One misspelt field is a fault to report; mostly foreign ones are not.</summary>
    public static bool Fits(string file, Type wanted) =>
        wanted == typeof(DataAsset) || Fits(JsonData.Parse(File.ReadAllBytes(file), (_, _) => { }), wanted);

    static bool Fits(DataNode? data, Type wanted)
    {
        if (data is not { Members: { } members } || data.Member("$type") != null) return true;
        int foreign = members.Count(member => Authoring.FieldOf(wanted, member.Name) == null);
        return foreign <= members.Count / 2;
    }

    // A definition is of the class that asks for it, unless it names one as "$type". A broken one stands in with its defaults.
    static Asset? ReadDefinition(string file, string path, Type wanted, bool onlyIfItFits)
    {
        if (singleKind.Values.Any(format => format.Kind == wanted)) return null;
        var binder = new DataBinder(Assets.ShortName(file));
        DataNode data = JsonData.Parse(SafeFile.Read(file), binder.Fault) ?? DataNode.Record(1);
        if (onlyIfItFits && !Fits(data, wanted)) return null;

        // Looking a class up by name first lists every class of the game, which the usual case need not wait for.
        Type type = data.Member("$type")?.Text == wanted.Name ? wanted : binder.TypeNamedBy(data, typeof(Asset)) ?? wanted;
        if (type.IsAbstract || !wanted.IsAssignableFrom(type)) return null;
        var asset = (Asset)Authoring.Create(type);
        asset.PlaceAt(path);
        Assets.Announce(file, asset);
        binder.Fill(asset, data);
        return asset;
    }
}
