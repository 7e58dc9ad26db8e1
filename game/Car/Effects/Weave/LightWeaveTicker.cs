/*
 * Advances each registered controller once a frame with the same Time.Now. The first registration
 * creates the one component that does so, on a node kept across scenes; it is disabled when the
 * list empties and enabled again by the next registration.
 */
namespace Vantor.Car.Effects;

/// <summary>Advances the lamp animations of all cars by one clock, so that equal ones run in step.</summary>
public sealed class LightWeaveTicker : Component
{
    static readonly List<LightWeaveController> Controllers = new(8);
    static LightWeaveTicker? instance;

    static LightWeaveTicker() => GameLoop.Resetting += () =>
    {
        Controllers.Clear();
        instance = null;
    };

    public static void Register(LightWeaveController controller)
    {
        if (controller == null || Controllers.Contains(controller)) return;
        Controllers.Add(controller);
        if (!instance.IsAlive())
        {
            instance = new Node(nameof(LightWeaveTicker)).Add<LightWeaveTicker>();
            instance.Node.KeepAcrossScenes();
        }
        instance.Enabled = true;
    }

    public static void Unregister(LightWeaveController controller)
    {
        if (Controllers.Remove(controller) && Controllers.Count == 0) instance.OrNull()?.Enabled = false;
    }

    protected override void OnFrame()
    {
        // Runs backwards, so that a controller which unregisters itself while advancing makes the
        // loop skip none.
        for (int i = Controllers.Count - 1; i >= 0; i--) Controllers[i].Advance(Time.Now);
    }
}
