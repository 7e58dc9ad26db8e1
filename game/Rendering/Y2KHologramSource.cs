namespace Vantor.Rendering;

/// <summary>A picture that has been prepared to be shown as a hologram.</summary>
public sealed class Y2KHologramSource : Asset;
