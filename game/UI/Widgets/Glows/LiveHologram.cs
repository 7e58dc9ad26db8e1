using Vantor.Rendering;

namespace Vantor.UI.Widgets;

/// <summary>Keeps the holograms' clock running, for a graphic that wears a hologram material by itself.</summary>
public sealed class LiveHologram : Component
{
    protected override void OnEnable() => Y2KHologramClock.Register(this);

    protected override void OnDisable() => Y2KHologramClock.Unregister(this);
}
