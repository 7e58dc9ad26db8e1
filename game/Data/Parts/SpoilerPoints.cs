namespace Vantor.Data;

/// <summary>What every car's spoiler point holds, so that asking which wings fit loads no cars.</summary>
public sealed class SpoilerPoints : Asset
{
    public const string Path = "PartModels/SpoilerPoints", MountName = "SpoilerPoint";

    /// <summary>The names of the nodes below the point, by the path of the car's template.</summary>
    public Dictionary<string, string[]> fits = [];

    /// <summary>A car that was not there when the list was made is looked at itself.</summary>
    public static string[] FitsOn(CarDefinition? car)
    {
        if (string.IsNullOrEmpty(car?.templatePath)) return [];
        return Assets.Load<SpoilerPoints>(Path)?.fits.GetValueOrDefault(car.templatePath) ?? NamesOn(car.Model);
    }

    public static string[] NamesOn(Template? car) =>
        SpoilerDefinition.FindDeep(car?.Root, MountName) is { } mount ? [.. from child in mount.Children.ToArray() select child.Name] : [];
}
