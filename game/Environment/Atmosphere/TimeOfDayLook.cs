namespace Vantor.Environment;

/// <summary>For the makers' tools: the surroundings of a time of day, and what its street lamps are made of.</summary>
public sealed class TimeOfDayLook : Asset
{
    public Template environment;
    public bool lampsLit = true;
    public Material bodyMaterial, emissiveMaterial, glowMaterial, coneMaterial, poolMaterial;
}
