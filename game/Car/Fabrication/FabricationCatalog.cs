namespace Vantor.Car;

/// <summary>Every part that can be put on a car, in the order in which the library shows them.</summary>
public sealed class FabricationCatalog : Asset
{
    public const string ResourcePath = "Fabrication/FabricationCatalog";

    static FabricationCatalog? shared;

    public List<FabricationPartDefinition> parts = [];

    Dictionary<ushort, FabricationPartDefinition> byId;

    static FabricationCatalog() => GameLoop.Resetting += static () => shared = null;

    /// <summary>Null turns fabrication off.</summary>
    public static FabricationCatalog? Instance => shared ??= Assets.Load<FabricationCatalog>(ResourcePath);

    public IReadOnlyList<FabricationPartDefinition> Parts => parts;

    public FabricationPartDefinition? Get(ushort numericId)
    {
        if (byId == null)
        {
            byId = [];
            foreach (var part in parts.Where(static part => part != null)) byId[part.NumericId] = part;
        }
        return byId.GetValueOrDefault(numericId);
    }
}
