using Vantor.Environment;

namespace Vantor.Places;

/// <summary>Only a backdrop, for screens that fill the view themselves.</summary>
public sealed class EmptyArea : MenuArea;
