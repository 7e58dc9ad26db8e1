namespace Vantor.Data;

/// <summary>The materials of exhaust tips.</summary>
public sealed class ExhaustFinishCatalog : Asset
{
    public const string ResourcePath = "ExhaustFinishCatalog";

    static readonly KeptAsset<ExhaustFinishCatalog> Kept = new(ResourcePath);

    public Material titanium;
    public Material burnt;
    public Material plain;

    public static ExhaustFinishCatalog? Instance => Kept.LoadOnce();

    /// <summary>The material that exhaust models are made with, and that a finish replaces.</summary>
    public Material AuthoredShell => titanium;

    public Material Get(ExhaustFinish finish) =>
        finish switch { ExhaustFinish.Plain => plain, ExhaustFinish.Burnt => burnt, _ => null } ?? titanium;
}
