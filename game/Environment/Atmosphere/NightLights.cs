namespace Vantor.Environment;

/// <summary>Marks a node of a building that is shown only while the look's lamps are lit.</summary>
public sealed class NightLights : Component;
