namespace Vantor.UI.Widgets;

/// <summary>Keeps the graphic on its node from being drawn, so that only its <see cref="Glow"/> is seen.</summary>
public sealed class ShadowCasterOnly : Component
{
    protected override void OnEnable() => Node.Get<Graphic>()?.Culled = true;

    protected override void OnDisable() => Node.Get<Graphic>()?.Culled = false;
}
