namespace Vantor.Track;

/// <summary>Whether a component may make scenery while no game runs. None may: levels are baked.</summary>
public static class GenerationGate
{
    public static bool CanGenerate(Component component, bool allowOwnVariant = false) => false;

    public static bool CanGenerateVerbose(Component component, bool allowOwnVariant = false) => CanGenerate(component, allowOwnVariant);
}
