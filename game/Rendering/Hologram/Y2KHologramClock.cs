/*
 * Sets one shared phase vector before canvases draw, as long as a client is registered. Register
 * and Unregister keep the set of client ids, and with none left Publish does nothing.
 */
namespace Vantor.Rendering;

/// <summary>Publishes the phases that all holograms move by, while any is on the screen.</summary>
public static class Y2KHologramClock
{
    public static readonly ShaderId PhasesId = "_Y2KHologramPhases";

    static readonly HashSet<int> Clients = [];

    static Y2KHologramClock()
    {
        GameLoop.Resetting += ResetState;
        Canvases.BeforeDraw += Publish;
    }

    public static void Register(Component client)
    {
        if (!client.IsAlive()) return;
        Clients.Add(client.Id);
        Publish();
    }

    public static void Unregister(Component client) => Clients.Remove(client.Id);

    public static void ResetState()
    {
        Clients.Clear();
        Shader.Globals.Set(PhasesId, Vector4.Zero);
    }

    static void Publish()
    {
        if (Clients.Count > 0) Shader.Globals.Set(PhasesId, new Vector4(Phase(1.5), Phase(0.19), Phase(0.24), Phase(0.067)));
    }

    /// <summary>
    /// Wraps to 0 up to 1: at 10 s a rate of 0.19 gives 1.9, so 0.9. The remainder is taken in
    /// double, so that long sessions keep smooth steps.
    /// </summary>
    static float Phase(double perSecond) => (float)(Time.UnscaledNowExact * perSecond % 1.0);
}
