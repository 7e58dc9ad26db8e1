/*
 * Holds the bodies and deck size of the hidden cargo rig and checks that they are fit to simulate
 * with. Validate runs four checks in a fixed order and reports the first fault as text, or an
 * empty string when there is none. WorkshopPayload.Bind calls it on the new rig and refuses the
 * payload on a fault.
 */
namespace Vantor.Story;

/// <summary>The hidden deck, and the bodies that stand on it for the cargo.</summary>
public sealed class CargoProxyRig : Component
{
    public const string LayerName = "CargoProxy";

    const int MostBodies = 8;

    [Authored] Body[] bodies = [];
    [Authored] Vector3 deckCenter;
    [Authored] Vector2 deckHalf = new(0.7f, 0.9f);    // across, along

    public Body[] Bodies => bodies;
    public Vector3 DeckCenter => deckCenter;
    public Vector2 DeckHalf => deckHalf;

    public bool Validate(out string message)
    {
        int layer = Layers.Find(LayerName);
        // The chain stops at the first fault, so BodyFault reads the array only after DeckFault
        // has ruled out null and a wrong length.
        message = LayerFault(layer) ?? DeckFault() ?? BodyFault() ?? ContentFault(layer) ?? "";
        return message == "";
    }

    static string? LayerFault(int layer)
    {
        if (layer < 0) return $"layer {LayerName} missing";
        for (int other = 0; other < Layers.Count; other++)
        {
            // Fails both when the layer misses itself and when it meets another layer.
            if (Physics.LayersCollide(layer, other) != (other == layer))
                return $"{LayerName} must collide only with itself (layer {other})";
        }
        return null;
    }

    string? DeckFault()
    {
        if (!CargoMath.IsScaleOne(Node)) return "rig root not scale one";
        if (bodies is not { Length: >= 1 and <= MostBodies }) return "1 to 8 bodies";
        return deckHalf is { X: > 0f, Y: > 0f } ? null : "deck half extents";
    }

    string? BodyFault()
    {
        for (int i = 0; i < bodies.Length; i++)
        {
            if (bodies[i] is not { IsKinematic: true, UseGravity: false, Mass: > 0f } body || !body.Node.IsWithin(Node))
                return $"body {i} must be a kinematic, gravity-off child with mass";
            // For bodies A, B, A the search at i = 2 finds index 0, which is below 2.
            if (Array.IndexOf(bodies, body) < i) return "duplicate body";
        }
        return null;
    }

    string? ContentFault(int layer)
    {
        if (Node.FindAllInChildren<Collider>().Find(collider => collider.Node.Layer != layer) is { } stray)
            return $"collider {stray.Node.Name} not on {LayerName}";
        return Node.FindInChildren<Renderer>() is { } renderer ? $"renderer {renderer.Node.Name} in a hidden proxy" : null;
    }
}
